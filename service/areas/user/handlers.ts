/*
 * Answers the requests of the signed-in user about their own data: profile, payout account, linked
 * platforms, addresses, wallet, notices and joined stars. Profiles and addresses are kept here,
 * while nickname, avatar and links are changed on the account record itself. The wallet, notices,
 * stars and station come from their own modules. Handlers that write check their input first, so a
 * refused request leaves the kept data as it was.
 */
import { maskPhone } from '@/libs/mask'
import type { Address, SentUser, UserReply } from '@/state/userRecord'
import { area, number, page, refuse, text, type Body } from '../../core/area'
import { db, nextId, records, type UserRecord } from '../../core/db'
import { takeCode } from '../account/codes'
import { realNameOf, verificationOf } from '../identity/identity'
import { checkIn, joinedBy, joinStars, scoreOf } from '../star/stars'
import { stationFor } from '../station/stations'
import { noticesOf, unreadNotices } from './notices'
import { coinsOf, creditCoins, monthsOf, walletOf, withdrawalsOf } from './wallet'

/** What a user has beside the account: profile, addresses, wallet, notices, stars. */

interface Profile {
  motto: string
  gender: number
  birthday: string
  /** Account to which the wallet is paid out, and its holder. */
  alipay: string
  aliname: string
}

interface OwnedAddress extends Address {
  userid: number
}

const FAN = 10086201

const address = (userid: number, fields: Omit<Address, 'id'>): OwnedAddress => ({
  id: nextId('address', 401),
  userid,
  ...fields,
})

/**
 * Profiles are partial: the second sample user has no payout account, and a user who never saved
 * anything has no entry. asSent fills the gaps.
 */
const kept = records(() => ({
  profiles: new Map<number, Partial<Profile>>([
    [
      FAN,
      {
        motto: '今天也要好好吃饭,好好追星',
        gender: 2,
        birthday: '1999-03-07',
        alipay: 'xiaoman@zelvo.example',
        aliname: '陈小满',
      },
    ],
    [10086203, { motto: '林夏应援站官方账号', gender: 2, birthday: '1995-06-22' }],
  ]),
  addresses: [
    address(FAN, {
      name: '陈小满',
      tel: '13800000001',
      citykey: '2',
      city: '浦东新区',
      address: '锦绣路 1001 弄 8 号 602 室',
      isdefault: 1,
    }),
    address(FAN, {
      name: '小满(公司)',
      tel: '13800000001',
      citykey: '11',
      city: '杭州市余杭区',
      address: '文一西路 969 号 3 号楼前台',
      isdefault: 0,
    }),
  ],
}))

/**
 * Used both for the credit and for the amount in the reply, so the two can't differ.
 */
const SIGN_IN_COINS = 5
const NOTHING_SAID: Profile = { motto: '', gender: 2, birthday: '', alipay: '', aliname: '' }

/**
 * The order of the spreads matters: saved profile fields replace the defaults, and account fields
 * come last. For user 10086203 the motto comes from the profile and alipay stays empty.
 */
const asSent = (me: UserRecord): SentUser => ({
  ...NOTHING_SAID,
  ...kept.profiles.get(me.id),
  id: me.id,
  nickname: me.nickname,
  avatar: me.avatar,
  phone: me.phone && maskPhone(me.phone),
  mobile: me.phone,
  email: me.email,
  isafe: Object.keys(me.answers).length ? 1 : 0,
  idcard: verificationOf(me.id),
  wallet: walletOf(me.id),
})

/**
 * Merges into the saved profile, because two requests each send only a part. Replacing it would
 * make an edit of the motto erase the payout account.
 */
function changeProfile({ id }: UserRecord, fields: Partial<Profile>) {
  kept.profiles.set(id, { ...kept.profiles.get(id), ...fields })
}

/** How the user area numbers the outside platforms. */
const PLATFORMS: Record<string, number> = { sinaweibo: 1, qq: 2, weixin: 3, apple: 6 }

/* Addresses. */

const addressesOf = ({ id }: UserRecord) => kept.addresses.filter(({ userid }) => userid === id)

/**
 * Searches only the user's own rows, so the id of someone else's address gets the same refusal as
 * one that doesn't exist.
 */
const ownAddress = (me: UserRecord, id: unknown) =>
  addressesOf(me).find((row) => row.id === number(id)) ?? refuse('收货地址不存在')

/**
 * Expects a row taken from the kept list, since a copy would match nothing and leave the user
 * without a default.
 */
function setDefault(me: UserRecord, chosen: OwnedAddress) {
  for (const row of addressesOf(me)) row.isdefault = row === chosen ? 1 : 0
}

/**
 * Returns neither id nor default mark, so the caller decides about both.
 */
function addressFields(body: Body): Omit<Address, 'id' | 'isdefault'> {
  const [name, tel, citykey, city, address] = ['name', 'tel', 'citykey', 'city', 'address'].map(
    (field) => text(body[field]).trim(),
  )
  if (!name || !citykey || !city || !address) refuse('请填写完整的收货地址')
  if (!/^\+?\d{7,15}$/.test(tel!)) refuse('填写的收货人手机号码格式错误')
  return { name, tel: tel!, citykey, city, address }
}

area({
  '/user/basicv2': ({ me }): UserReply => {
    const station = stationFor(me.id)
    return {
      user: asSent(me),
      config: {
        webims: 0,
        sitemsgs: unreadNotices(me.id),
        hcenters: 0,
        weibo: { url: 'https://weibo.example/zelvo', name: 'Zelvo官方微博' },
        hzemail: 'hello@zelvo.example',
      },
      stars: joinedBy(me.id),
      // For the members of a station it is its head who is verified.
      idcard: realNameOf(station?.userid ?? me.id) ?? null,
      station,
    }
  },

  '/user/editinfo': ({ me, body }) => {
    const nickname = text(body.nickname).trim()
    const avatar = text(body.avatar)
    // Counts after trimming, so a nickname of spaces only is refused as empty.
    if (!nickname || nickname.length > 48) refuse('昵称长度应在1-48个字符之间')
    // The user's own record is skipped, otherwise saving the form with an unchanged nickname would
    // be refused.
    if (db.users.some((other) => other !== me && other.nickname === nickname)) {
      refuse('昵称已被使用,请更换')
    }
    // An empty avatar passes and is stored. Any other must be a path that starts with /upfile/ or
    // /static/, so full web addresses are refused.
    if (avatar && !/^\/(upfile|static)\//.test(avatar)) refuse('头像格式不支持')
    // The first write, placed after all the checks. A motto that is too long is cut to 200
    // characters below rather than refused.
    Object.assign(me, { nickname, avatar })
    changeProfile(me, {
      motto: text(body.motto).slice(0, 200),
      gender: number(body.gender),
      birthday: text(body.birthday),
    })
    return { user: asSent(me) }
  },

  '/user/safe/alipay': ({ me, body }) => {
    const alipay = text(body.alipay).trim()
    const aliname = text(body.aliname).trim()
    if (!alipay || !aliname) refuse('请输入支付宝账号和姓名')
    // Comes after the check for empty fields, so an incomplete form doesn't reach the code, and
    // before the change, so a refused code leaves the payout account alone.
    takeCode(body, 'verify', me)
    changeProfile(me, { alipay, aliname })
  },

  '/user/index/nsnlink': ({ me }) => ({
    list: me.links.map(({ platform, nickname, avatar }) => ({
      platform: PLATFORMS[platform],
      attachs: { nickname, avatar },
    })),
  }),

  '/user/snsunlink': ({ me, body }) => {
    // A link whose platform has no number in PLATFORMS matches no requested number and therefore
    // stays.
    const others = me.links.filter(({ platform }) => PLATFORMS[platform] !== number(body.platform))
    // Without a phone number or email, the last link is the only way left to sign in, so it can't
    // be removed.
    if (!others.length && !me.phone && !me.email) refuse('请先绑定手机号码,否则您将无法登录')
    me.links = others
  },

  '/user/address/lists': ({ me, body }) => ({ list: page(addressesOf(me), body) }),

  '/user/address/submit': ({ me, body }) => {
    const fields = addressFields(body)
    const before = number(body.id) ? ownAddress(me, body.id) : undefined
    const row = before ?? address(me.id, { ...fields, isdefault: 0 })
    // An edit writes into the kept row, which preserves its id and place in the list. Only a new
    // row is pushed.
    if (before) Object.assign(before, fields)
    else kept.addresses.push(row)
    if (body.isdefault) setDefault(me, row)
    return { data: row }
  },

  '/user/address/setDefault': ({ me, body }) => setDefault(me, ownAddress(me, body.id)),

  '/user/address/delete': ({ me, body }) => {
    const gone = ownAddress(me, body.id)
    kept.addresses = kept.addresses.filter((row) => row !== gone)
  },

  '/user/wallet': ({ me }) => ({ wallet: walletOf(me.id) }),
  '/user/coins/detailv2': ({ me, body }) => ({ datas: page(coinsOf(me.id), body) }),
  '/skill/wallet/logger': ({ me, body }) => ({ list: page(monthsOf(me.id), body) }),
  '/skill/wallet/dolist': ({ me, body }) => ({ list: page(withdrawalsOf(me.id), body) }),

  '/user/sitemsg': ({ me, body }) => {
    const rows = page(noticesOf(me.id), body)
    // Copied before the rows are marked as read, so the reply still shows which notices were new.
    // Only the rows of this page are marked, and the rest stay unread.
    const list = rows.map((row) => ({ ...row }))
    rows.forEach((row) => (row.isread = 1))
    return { list }
  },

  '/starv2/mine/stars': ({ me }) => ({ stars: joinedBy(me.id) }),

  '/starv2/mine/join': ({ me, body }) => {
    // Empty parts are dropped before the conversion, because Number('') is 0. The text "3,,5"
    // gives 3 and 5.
    joinStars(me.id, text(body.starids).split(',').filter(Boolean).map(Number))
    return { stars: joinedBy(me.id) }
  },

  '/starv2/daily/sign': ({ me, body }) => {
    // Comes before the credit, so a check-in that is refused earns no coins.
    const lxsigns = checkIn(me.id, number(body.id))
    creditCoins(me.id, SIGN_IN_COINS, '每日签到')
    return { coins: SIGN_IN_COINS, lxsigns }
  },

  '/user/userlevel/logs': ({ body }) => ({
    list: page(scoreOf(number(body.userid), number(body.starid)), body),
  }),
})
