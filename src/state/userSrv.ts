import { getStorage, setStorage } from '@/platform/storage'
import { APIPATH } from '@/libs/config'
import { ask, clone, dateStr, succeeded } from '@/libs/core'
import { maskPhone, maskText } from '@/libs/mask'
import type { OrderRecord } from '@/libs/orderRecord'
import { defineModule } from './defineModule'

export interface Wallet {
  /** Coins to spend. */
  last_coin: number
  /** Coins gained in all. */
  total_coin: number
  /** Money that can be withdrawn, in yuan. */
  last_amount: number
  attchs: Record<string, unknown>
}

export interface User {
  id: number
  nickname: string
  avatar: string
  motto: string
  /** 1 is male. */
  gender: number
  birthday: string
  /** The bound number for showing; empty without one. */
  phone: string
  /** The same number in full. */
  mobile: string
  email: string
  /** 1 when security questions are set. */
  isafe: number
  /** Payout account, masked, and its holder. */
  alipay: string
  aliname: string
  idcard: { status: number; isverify: number; zmscore: number; iszmchk: number }
  wallet: Wallet
}

export interface UserCounters {
  /** Unread chat messages. */
  webims: number
  /** Unread site notices. */
  sitemsgs?: number
  /** Unread answers to tickets. */
  hcenters?: number
  weibo?: { url: string; name: string }
  hzemail?: string
}

/** The real-name record, its personal fields masked. */
export interface IdCard {
  userid: number
  realname: string
  idnostr: string
  /** The ID number in full, to tell whether another form names the same person. */
  sidnostr: string
  mobile: string
  email: string
  alipay: string
  aliname: string
  bankname: string
  bankno: string
  /** By the table `checkStatus`. */
  status: number
  /** 1 when the face has been checked. */
  isverify: number
  myself: string
  stime: number
  remark: string
}

export interface Station {
  id: number
  userid: number
  starid: number
  star: string
  name: string
  desc: string
  avatar: string
  /** 1 when the station is certified. */
  status: number
  /** By the table `stationType`. */
  pftype: number
  weibo: string
  attchs: Record<string, unknown>
  /** The user may do everything there. */
  issuper?: boolean
  role?: { access?: string[]; isfinance?: boolean }
  isnotify?: number
  isCouncilWaitCheck?: number
}

/** A star that the user joined. */
export interface JoinedStar {
  id: number
  starid: number
  star: string
  avatar: string
  /** 1 when the star's community is open. */
  status: number
  signeds: number | string
  /** Check-ins in a row. */
  lxsigns: number
  /** Day of the last check-in, as 20200501. */
  signsmd: string
  /** 1 when the user is reminded to check in. */
  signtip: number
  [level: string]: unknown
}

export interface Address {
  id: number
  name: string
  tel: string
  citykey: string
  city: string
  address: string
  /** 1 for the address that is taken when none is chosen. */
  isdefault: number
}

export interface Advert {
  ads: string
  /** The picture for tall screens. */
  lads?: string
  link?: string
  title?: string
  /** What `openWebpage` takes as its follow flag. */
  isinner?: number
  /** Only a signed-in user may open it. */
  issignin?: number
}

/** A record as the service sends it: some of its parts are JSON texts. */
type Sent<Record> = Omit<Record, 'attchs'> & { attchs?: string }

interface UserReply {
  user: Omit<User, 'wallet'> & { wallet?: Sent<Wallet> }
  config: UserCounters
  stars?: JoinedStar[]
  idcard?: Omit<IdCard, 'sidnostr'> | null
  station?: Sent<Station> | null
}

/** Which orders: words, a status (-1 for any) and kinds by comma ("0" for all). */
export interface OrderFilter {
  query: string
  status: number
  optype: string
  /** Load a further page. */
  ismore?: unknown
}

/** Orders that the service sends a page. */
const ORDERS = 20

const DEFAULT_AVATAR = '/static/image/null/DefaultAvatar.png'
/** Position of the current star, kept across restarts. */
const MIDSTAR = '_midstar_'

/** Attachments come as JSON text; what cannot be read holds nothing. */
function parseAttachments(text?: string): Record<string, unknown> {
  try {
    return (JSON.parse(text || '{}') as Record<string, unknown> | null) ?? {}
  } catch {
    return {}
  }
}

/** The real-name record as the app keeps it: masked, with the full number beside. */
function maskIdCard(card: Omit<IdCard, 'sidnostr'> & { sidnostr?: string }): IdCard {
  const hidden = [
    'mobile',
    'email',
    'idnostr',
    'aliname',
    'realname',
    'bankname',
    'bankno',
  ] as const
  const masked = Object.fromEntries(hidden.map((field) => [field, maskText(card[field])]))
  return {
    ...card,
    ...masked,
    alipay: maskText(card.alipay, true),
    sidnostr: card.sidnostr ?? card.idnostr ?? '',
  }
}

/** The star at a stored position, when the user still has that many. */
function storedIndex(stars: JoinedStar[]): number {
  const index = Number(getStorage(MIDSTAR))
  return Number.isInteger(index) && index > 0 && index < stars.length ? index : 0
}

const firstState = () => ({
  config: { webims: 0 } as UserCounters,
  /** Without an `id` while nobody is signed in. */
  mine: {} as Partial<User>,
  /** Position of the current star in `stars`. */
  index: 0,
  stars: [] as JoinedStar[] | null,
  orders: [] as OrderRecord[],
  logger: [] as unknown[],
  snslink: {} as Record<string, unknown>,
  deposits: [] as unknown[],
  address: [] as Address[],
  sitemsgs: [] as unknown[],
  coinlogs: [] as unknown[],
  subscribs: [] as unknown[],
  recomends: [] as unknown[],
  gsets: {} as Record<string, unknown[]>,
  idcard: null as IdCard | null,
  station: null as Station | null,
  floatAd: null as Advert | null,
  levelLogs: [] as unknown[],
})

/** The signed-in user: who they are, what they own, and what they may do. */
export const useUserSrv = defineModule(
  'userSrv',
  firstState,
  {
    /** Loads everything about the user, in one step or not at all. */
    async loadUser() {
      const reply = await ask<UserReply>(APIPATH.user_basic, { vernew: 1 }, { ofUser: true })
      if (!succeeded(reply)) return
      const { user, config, idcard, station } = reply
      const stars = reply.stars ?? []
      this.initSet({
        mine: {
          ...user,
          avatar: user.avatar || DEFAULT_AVATAR,
          alipay: maskText(user.alipay, true),
          wallet: user.wallet && {
            ...user.wallet,
            attchs: parseAttachments(user.wallet.attchs),
          },
        },
        config,
        index: storedIndex(stars),
        idcard: idcard ? maskIdCard(idcard) : null,
        station: station ? { ...station, attchs: parseAttachments(station.attchs) } : null,
        stars,
      })
    },

    /** The service needs no word after a sign-in. */
    async syncUserStats() {},

    /** Sets the current star; a choice that the user does not have changes nothing. */
    midStar(choice?: { idx: number }) {
      const chosen = choice && choice.idx < (this.stars?.length ?? 0)
      if (!chosen && this.index !== 0) return
      this.index = chosen ? choice.idx : 0
      setStorage(MIDSTAR, this.index)
    },

    /** Turns the check-in reminder of the current star on or off. */
    doSignTip() {
      const star = this.stars?.[this.index]
      if (star) star.signtip = Number(star.signtip) === 1 ? 0 : 1
    },

    addKivBi(coins: number) {
      const { wallet } = this.mine
      if (!wallet) return
      wallet.last_coin = Number(wallet.last_coin) + coins
      wallet.total_coin = Number(wallet.total_coin) + coins
    },

    subKivBi(coins: number) {
      const { wallet } = this.mine
      if (wallet) wallet.last_coin = Number(wallet.last_coin) - coins
    },

    setStation<Field extends keyof Station>({
      name,
      value,
    }: {
      name: Field
      value: Station[Field]
    }) {
      if (this.station) this.station[name] = value
    },

    setEmail(email: string) {
      if (this.mine.id) this.mine.email = email
    },

    setisafe() {
      if (this.mine.id) this.mine.isafe = 1
    },

    setPhone(phone: string) {
      if (this.mine.id) Object.assign(this.mine, { mobile: phone, phone: maskPhone(phone) })
    },

    setAlipay(account: string) {
      if (this.mine.id) this.mine.alipay = account
    },

    setWallet(wallet?: Wallet) {
      if (wallet && this.mine.id) this.mine.wallet = wallet
    },

    setIdCard(card?: IdCard) {
      if (card) this.idcard = maskIdCard(card)
    },

    attchSet(fields: Partial<User>) {
      Object.assign(this.mine, fields)
    },

    resetDefault({ id }: { id: number }) {
      this.address = this.address.map((row) => ({ ...row, isdefault: row.id === id ? 1 : 0 }))
    },

    deleteAddress({ id }: { id: number }) {
      this.address = this.address.filter((row) => row.id !== id)
    },

    resetAddress(address: Address) {
      this.address = this.address.map((row) => (row.id === address.id ? address : row))
    },

    resetSitemsgs() {
      this.config = { ...this.config, sitemsgs: 0 }
    },

    resetWebIMmsgs({ webims }: { webims?: number }) {
      this.config = { ...this.config, webims: webims || 0 }
    },

    /** Marks today's check-in for a star. */
    signState({ rstarid, lxsigns }: { rstarid: number; lxsigns: number }) {
      const stars = clone(this.stars)
      const star = stars?.find(({ id }) => id === rstarid)
      if (!star) return
      star.signeds = Number.parseInt(String(star.signeds), 10) + 1
      star.lxsigns = lxsigns > 0 ? lxsigns : 1
      star.signsmd = dateStr(null, 'Ymd')
      this.stars = stars
    },

    /**
     * Loads orders. The service keeps older ones in an archive: where the recent ones end, its first
     * page follows at once.
     */
    async loadOrder({ ismore, ...filter }: OrderFilter): Promise<number | false> {
      const part = (issegs: number, more: unknown) => {
        const held = more ? this.orders.filter((order) => Number(order.issegs) === issegs) : []
        const place = { issegs, start: held.length }
        const args = { ...filter, ismore: more, offset: held.length }
        return this.loadRows('orders', APIPATH.user_order, args, { place, last: !!issegs })
      }
      if (ismore && this.orders.some(({ issegs }) => Number(issegs))) return part(1, true)
      const recent = await part(0, ismore)
      if (recent === false || recent >= ORDERS) return recent
      const archived = await part(1, true)
      return archived === false ? false : recent + archived
    },

    /** Puts a fresh record in the place of the order that it is about. */
    setOrder(order: OrderRecord) {
      this.orders = this.orders.map((row) => (row.id === order.id ? order : row))
    },

    doDeleteOrder({ id }: { id: number }) {
      this.orders = this.orders.filter((order) => order.id !== id)
    },

    /**
     * Whether the user may do something in their fan station. Without a station nothing is refused
     * here: the pages that need one say so themselves.
     */
    getMethod(code: string): boolean {
      const { station } = this
      return !station || !!station.issuper || !!station.role?.access?.includes(code)
    },

    /** The address to send to when none is chosen. */
    defaultAddress(): Address | null {
      return this.address.find((row) => Number(row.isdefault) === 1) ?? this.address[0] ?? null
    },

    /** Loads the advert that floats over some pages. */
    async loadfloatAD() {
      const reply = await ask<{ ads: Advert[] }>(APIPATH.ads_lists, { ostype: 2 })
      if (succeeded(reply) && reply.ads?.length) this.initSet({ floatAd: reply.ads[0] })
    },
  },
  {
    ofUser: [
      'mine',
      'config',
      'orders',
      'logger',
      'snslink',
      'deposits',
      'address',
      'sitemsgs',
      'coinlogs',
      'subscribs',
      'idcard',
      'station',
      'levelLogs',
    ],
  },
)
