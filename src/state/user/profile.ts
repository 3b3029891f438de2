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

/** WeChat has three ways to sign in; for people it is one account. */
const WECHAT = 3
const platformKey = (platform: number) => (platform === 4 || platform === 5 ? WECHAT : platform)

export const EDIT_FAILED = '修改用户信息处理异常.'

/** Who the user is, and how they sign in. */
export const profile = definePart(
  () => ({
    /** Without an `id` while nobody is signed in. */
    mine: {} as Partial<User>,
    /** Outside accounts that sign the user in, by platform. */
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

    /** Sends the user's own data, which the service takes as a whole. */
    async sendInfo(user: Partial<User>): Promise<boolean> {
      // What is masked, counted by the service or filled in here must not come back as if it were theirs.
      const hidden = { phone: undefined, alipay: undefined, idcard: undefined, wallet: undefined }
      const avatar = user.avatar === DEFAULT_AVATAR ? '' : user.avatar
      const reply = await submit<{ user?: Partial<SentUser> }>(
        APIPATH.user_editinfo,
        { ...user, ...hidden, avatar },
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
