import { APIPATH } from '@/libs/config'
import { call, showToast, submit, write } from '@/libs/core'
import { maskPhone } from '@/libs/mask'
import { definePart } from '../part'
import {
  DEFAULT_AVATAR,
  toUser,
  type OutsideAccount,
  type SentUser,
  type User,
} from '../userRecord'

/** The service has three platform numbers for WeChat. Users see a single account. */
const WECHAT = 3
const platformKey = (platform: number) => (platform === 4 || platform === 5 ? WECHAT : platform)

export const EDIT_FAILED = '修改用户信息处理异常.'

/** Profile and sign-in methods of the user. */
export const profile = definePart(
  () => ({
    /** Has no `id` while nobody is signed in. */
    mine: {} as Partial<User>,
    /** Linked accounts on other platforms, by platform number. */
    snslink: {} as Record<number, OutsideAccount>,
  }),
  {
    attchSet(fields: Partial<User>) {
      Object.assign(this.mine, fields)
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

    setAlipay(account: { alipay: string; aliname: string }) {
      if (this.mine.id) this.attchSet(toUser(account))
    },

    /** Sends the whole user record, as the service requires. */
    async sendInfo(user: Partial<User>): Promise<boolean> {
      // Leave out masked values and balances, and the default avatar. The service would store them as the user's own.
      const hidden = { phone: undefined, alipay: undefined, idcard: undefined, wallet: undefined }
      const avatar = user.avatar === DEFAULT_AVATAR ? '' : user.avatar
      // A missing text belongs to the record as well, as an empty one.
      const whole = Object.fromEntries(
        Object.entries(user).map(([name, value]) => [name, value ?? '']),
      )
      const reply = await submit<{ user?: Partial<SentUser> }>(
        APIPATH.user_editinfo,
        { ...whole, ...hidden, avatar },
        { fail: EDIT_FAILED },
      )
      if (!reply) return false
      this.attchSet(toUser(reply.user ?? {}))
      showToast('修改成功')
      return true
    },

    async getSnsLink(): Promise<boolean> {
      const reply = await call<{ list?: { platform: number; attachs: OutsideAccount }[] }>(
        APIPATH.user_snslink,
      )
      if (!reply) return false
      const links = (reply.list ?? []).map(({ platform, attachs }) => [
        platformKey(Number(platform)),
        attachs,
      ])
      this.initSet({ snslink: Object.fromEntries(links) })
      return true
    },

    doSnsunlink({ platform }: { platform: number }) {
      return write(APIPATH.user_snsunlink, { platform })
    },
  },
)
