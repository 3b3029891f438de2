import type { OrderRecord } from '@/areas/order/orderRecord'
import { APIPATH } from '@/libs/config'
import { ask, BUSY, call, clone, dateStr, showToast, succeeded, type ApiReply } from '@/libs/core'
import { maskPhone } from '@/libs/mask'
import { getStorage, setStorage } from '@/platform/storage'
import type { ServiceContact } from './configSrv'
import { defineModule, type PagingArgs } from './defineModule'
import {
  toIdCard,
  toStation,
  toUser,
  toWallet,
  toWalletMonth,
  type Address,
  type Advert,
  type CoinEntry,
  type IdCard,
  type JoinedStar,
  type LevelEntry,
  type OutsideAccount,
  type Recommendation,
  type SentIdCard,
  type SentUser,
  type SentWallet,
  type SiteNotice,
  type Station,
  type SubscribedStation,
  type User,
  type UserCounters,
  type UserReply,
  type Wallet,
  type WalletMonth,
  type Withdrawal,
} from './userRecord'

export type * from './userRecord'

/** Position of the current star, kept across restarts. */
const MIDSTAR = '_midstar_'

export interface OrderFilter {
  query?: string
  status?: number
  /** One kind or several with "," between; 0 or nothing for all. */
  optype?: string | number
}

/** What the buyer tells about a line of an order. */
export interface OrderAnswer {
  /** Values by the key of their question. */
  remarks?: Record<string, string>
  /** Paths of the material that was uploaded. */
  medias?: string[]
  kefu?: ServiceContact
}

interface OrderLinePlace {
  id: number
  issegs: number
  itemid: number
}

/** Hits of the global search by their kind. */
export type SearchHits = Record<string, unknown[]>

/** WeChat has three ways to sign in; for people it is one account. */
const WECHAT = 3
const platformKey = (platform: number) => (platform === 4 || platform === 5 ? WECHAT : platform)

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
  /** Money that came in and went out, by month. */
  logger: [] as WalletMonth[],
  /** Outside accounts that sign the user in, by platform. */
  snslink: {} as Record<number, OutsideAccount>,
  deposits: [] as Withdrawal[],
  address: [] as Address[],
  sitemsgs: [] as SiteNotice[],
  coinlogs: [] as CoinEntry[],
  subscribs: [] as SubscribedStation[],
  /** What is recommended after a payment. */
  recomends: [] as Recommendation[],
  /** Null while a search runs. */
  gsets: {} as SearchHits | null,
  idcard: null as IdCard | null,
  station: null as Station | null,
  floatAd: null as Advert | null,
  levelLogs: [] as LevelEntry[],
})

/** The signed-in user: who they are, what they own, and what they may do. */
export const useUserSrv = defineModule(
  'userSrv',
  firstState,
  {
    /** Loads everything about the user, in one step or not at all. */
    async loadUser() {
      const reply = await ask<UserReply>(APIPATH.user_basic, { vernew: 1 }, { ofUser: true })
      if (!succeeded(reply) || !reply.user) return
      const { user, config, idcard, station } = reply
      const stars = reply.stars ?? []
      this.initSet({
        mine: toUser({ avatar: '', alipay: '', ...user }),
        config: { ...config, webims: config?.webims ?? 0 },
        index: storedIndex(stars),
        idcard: idcard ? toIdCard(idcard) : null,
        station: station ? toStation(station) : null,
        stars,
      })
    },

    /** For a page that may open before the launch has loaded the user. */
    async needUser() {
      if (!this.mine.id) await this.loadUser()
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

    setIdCard(card?: SentIdCard) {
      if (card) this.idcard = toIdCard(card)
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

    /* The address book. Its writes show why the service refuses, and give whether they were made. */

    loadAddress(args: PagingArgs = {}) {
      return this.loadRows('address', APIPATH.address_list, args)
    },

    async addressSetDefault({ id }: { id: number }): Promise<boolean> {
      const reply = await call(APIPATH.address_default, { id }, { ofUser: true })
      if (reply) this.resetDefault({ id })
      return !!reply
    },

    async addressSubmit(address: Partial<Address>): Promise<boolean> {
      const reply = await call<{ data: Address }>(APIPATH.address_submit, address, { ofUser: true })
      if (!reply) return false
      if (address.id) this.resetAddress(reply.data)
      else this.loadMore({ address: [reply.data] })
      if (address.isdefault) this.resetDefault(reply.data)
      return true
    },

    async addressDelete({ id }: { id: number }): Promise<boolean> {
      const reply = await call(APIPATH.address_delete, { id }, { ofUser: true })
      if (reply) this.deleteAddress({ id })
      return !!reply
    },

    /* The wallet. */

    /** Gives whether the balance came. */
    async loadWallet(): Promise<boolean> {
      const reply = await ask<{ wallet: SentWallet }>(APIPATH.user_wallet, {}, { ofUser: true })
      if (!succeeded(reply) || !reply.wallet) return false
      this.setWallet(toWallet(reply.wallet))
      return true
    },

    loadCoins(args: PagingArgs) {
      return this.loadRows('coinlogs', APIPATH.user_coin_detail, args, { from: 'datas' })
    },

    loadWalletLogger(args: PagingArgs) {
      return this.loadRows('logger', APIPATH.wallet_logger, args, { shape: toWalletMonth })
    },

    loadWalletDeposits(args: PagingArgs) {
      return this.loadRows('deposits', APIPATH.wallet_dolist, args)
    },

    /* Orders. */

    /**
     * Lists orders. Old ones lie in an archive, which begins where the recent ones end. Each part goes
     * on behind the rows that are held of it, so that an order deleted meanwhile hides no other.
     */
    loadOrder(args: OrderFilter & PagingArgs): Promise<number | false> {
      return this.loadRows('orders', APIPATH.user_order, args, {
        parts(held) {
          const old = held.filter(({ issegs }) => Number(issegs)).length
          const archive = { issegs: 1, start: old }
          return old ? [archive] : [{ issegs: 0, start: held.length }, archive]
        },
      })
    },

    /** Puts a fresh record in the place of the order that it is about. */
    setOrder(order: OrderRecord) {
      this.orders = this.orders.map((row) => (row.id === order.id ? order : row))
    },

    /** Changes what an answer has, and leaves everything else about the line as it is. */
    async orderAttchs(answer: OrderLinePlace & OrderAnswer): Promise<boolean> {
      const unchanged = { remarks: null, medias: null, kefu: null }
      return !!(await call(APIPATH.user_orderattchs, { ...unchanged, ...answer }))
    },

    async loadRecomends(order: { optype: number; starid: number }): Promise<boolean> {
      const reply = await call<{ list: Recommendation[] }>(APIPATH.recomend_list, order)
      if (reply) this.initSet({ recomends: reply.list ?? [] })
      return !!reply
    },

    /* The account. */

    /** Changes the user's own data. */
    async editInfo(user: Partial<User>): Promise<boolean> {
      // What is masked, or counted by the service, must not come back as if somebody had typed it.
      const hidden = { phone: undefined, alipay: undefined, idcard: undefined, wallet: undefined }
      const reply = await call<{ user?: Partial<SentUser> }>(
        APIPATH.user_editinfo,
        { ...user, ...hidden },
        { fail: '修改用户信息处理异常.', ofUser: true },
      )
      if (!reply) return false
      this.attchSet(toUser(reply.user ?? {}))
      showToast('修改成功')
      return true
    },

    async getSnsLink(): Promise<boolean> {
      const reply = await call<{ list?: { platform: number; attachs: OutsideAccount }[] }>(
        APIPATH.user_snslink,
        {},
        { ofUser: true },
      )
      if (!reply) return false
      const links = (reply.list ?? []).map(({ platform, attachs }) => [
        platformKey(Number(platform)),
        attachs,
      ])
      this.initSet({ snslink: Object.fromEntries(links) })
      return true
    },

    async doSnsunlink({ platform }: { platform: number }): Promise<boolean> {
      return !!(await call(APIPATH.user_snsunlink, { platform }))
    },

    loadSiteMsgs(args: PagingArgs = {}) {
      return this.loadRows('sitemsgs', APIPATH.sitemsg_list, args, { place: 'start' })
    },

    loadSubscribs(args: PagingArgs = {}) {
      return this.loadRows('subscribs', APIPATH.site_mysubscribs, args, { place: 'start' })
    },

    /* Stars. */

    async loadStars(): Promise<boolean> {
      const reply = await call<{ stars: JoinedStar[] }>(
        APIPATH.starv2_minestars,
        {},
        { ofUser: true },
      )
      if (reply) this.initSet({ stars: reply.stars ?? [] })
      return !!reply
    },

    /** Joins these stars and leaves all others. The first becomes the current one. */
    async join({ starids }: { starids: string }): Promise<boolean> {
      const reply = await call<{ stars: JoinedStar[] }>(
        APIPATH.starv2_minejoin,
        { starids },
        { fail: '目前网络拥堵,请重试', ofUser: true },
      )
      if (!reply) return false
      this.initSet({ index: 0, stars: reply.stars ?? [] })
      this.midStar({ idx: 0 })
      return true
    },

    /** Checks in for a star; `id` is the membership. */
    async loadSigned(star: {
      starid: number
      id: number
    }): Promise<(ApiReply & { coins: number; lxsigns: number }) | false> {
      const reply = await call<{ coins: number; lxsigns: number }>(APIPATH.starv2_dailysign, star, {
        ofUser: true,
      })
      if (!reply) return false
      this.signState({ rstarid: star.id, lxsigns: reply.lxsigns })
      this.addKivBi(Number(reply.coins) || 0)
      return reply
    },

    /** How a fan's score for a star came about. */
    loadLevelLogs(args: PagingArgs & { userid: number; starid: number }) {
      return this.loadRows('levelLogs', APIPATH.user_level_logs, args, {
        place: 'start',
        fail: BUSY,
      })
    },

    /* For everybody. */

    /** Searches everything. Gives the number of hits by kind, 0 for none at all. */
    async loadGSearch({ query }: { query: string }): Promise<Record<string, number> | 0 | false> {
      const fail = '网络抖动了一下,请重试!'
      const found = await this.loadRecord(
        'gsets',
        APIPATH.index_gsearch,
        { query },
        { from: 'list', fail },
      )
      if (!found) return false
      const counts = Object.entries(this.gsets ?? {}).map(
        ([kind, hits]) => [kind, hits.length] as const,
      )
      return counts.some(([, count]) => count) ? Object.fromEntries(counts) : 0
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
