import { APIPATH } from '@/libs/config'
import { call, showToast, submit, write } from '@/libs/core'
import { maskPhone } from '@/libs/mask'
import { withDefaults } from '@/libs/withDefaults'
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

    /** Changes some fields of the user. Sends the whole record, as the service requires. */
    async sendInfo(change: Partial<User>): Promise<boolean> {
      const user = { ...this.mine, ...change }
      // Leave out masked values and balances, and the default avatar. The service would store them as the user's own.
      const hidden = { phone: undefined, alipay: undefined, idcard: undefined, wallet: undefined }
      const avatar = user.avatar === DEFAULT_AVATAR ? '' : user.avatar
      // The service may send nothing for an empty text, but expects the field in the request.
      const empty = { motto: '', gender: 0, birthday: '', mobile: '', email: '' }
      const reply = await submit<{ user?: Partial<SentUser> }>(
        APIPATH.user_editinfo,
        { ...withDefaults(user, empty), ...hidden, avatar },
        { fail: EDIT_FAILED },
      )
      if (!reply) return false
      // A text that the user has just removed may be missing in the response.
      this.attchSet({ ...change, ...toUser(reply.user ?? {}) })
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
