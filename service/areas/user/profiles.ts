import { maskPhone } from '@/libs/mask'
import type { SentUser } from '@/state/userRecord'
import { area, isOwnFile, number, refuse, text } from '../../core/area'
import { idOf, onAccountDeletion, records, type UserRecord } from '../../core/db'
import { nameObstacle } from '../anonymous/personas'
import { takeCode } from '../account/codes'
import { nameFrom } from '../account/sameName'
import { verificationOf } from '../identity/identity'
import { walletOf } from './wallet'

/** Personal details of the users, apart from their account. */

interface Profile {
  motto: string
  gender: number
  birthday: string
  /** Alipay account that receives withdrawals from the wallet, and its holder. */
  alipay: string
  aliname: string
}

const FAN = idOf('小满')

const kept = records(() => ({
  profiles: new Map<number, Partial<Profile>>([
    [
      FAN,
      {
        motto: '今天也要好好吃饭，好好追星',
        gender: 2,
        birthday: '1999-03-07',
        alipay: 'xiaoman@zelvo.example',
        aliname: '陈小满',
      },
    ],
    [idOf('一只栗子'), { motto: '囤周边，也出周边' }],
    [idOf('林夏应援站'), { motto: '林夏应援站官方账号', gender: 2, birthday: '1995-06-22' }],
    [idOf('阿柚'), { motto: '应援站的小管家' }],
  ]),
}))

const NOTHING_SAID: Profile = { motto: '', gender: 2, birthday: '', alipay: '', aliname: '' }

export const asSent = (me: UserRecord): SentUser => ({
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

function changeProfile({ id }: UserRecord, fields: Partial<Profile>) {
  kept.profiles.set(id, { ...kept.profiles.get(id), ...fields })
}

onAccountDeletion(({ id }) => kept.profiles.delete(id))

export const mottoOf = (userid: number) => kept.profiles.get(userid)?.motto ?? ''

/** The account that receives a user's withdrawals. Empty until the user enters one. */
export const payoutOf = ({ id }: UserRecord) => {
  const { alipay, aliname } = { ...NOTHING_SAID, ...kept.profiles.get(id) }
  return { alipay, aliname }
}

/** Numbers of the sign-in providers in requests about the user. */
const PLATFORMS: Record<string, number> = { sinaweibo: 1, qq: 2, weixin: 3, apple: 6 }

area({
  '/user/editinfo': ({ me, body }) => {
    const nickname = nameFrom(body.nickname)
    const avatar = text(body.avatar)
    if (!nickname || nickname.length > 48) refuse('昵称长度应在1-48个字符之间')
    const obstacle = nameObstacle(nickname, me)
    if (obstacle) refuse(obstacle)
    if (avatar && !isOwnFile(avatar)) refuse('头像格式不支持')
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
    const others = me.links.filter(({ platform }) => PLATFORMS[platform] !== number(body.platform))
    if (!others.length && !me.phone && !me.email) refuse('请先绑定手机号码,否则您将无法登录')
    me.links = others
  },
})
