import { phoneRule } from '@/areas/account/accountRules'
import type { Rule } from '@/libs/validator'

/** What somebody wishes, and how they can be reached. */
export interface WishForm {
  phone: string
  weixin: string
  remark: string
}

/** In review, granted, or refused. */
export const [WAITING, GRANTED, REFUSED] = [0, 1, 2] as const

export interface Wish extends WishForm {
  id: number
  ischeck: typeof WAITING | typeof GRANTED | typeof REFUSED
  /** What a hard wish costs on top; 0 for nothing. */
  money: number
  /** The order that paid for it; 0 until then. */
  bkorderid: number
  /** The order of the wish itself. */
  orderid: number
}

const written = <Name extends string>(name: Name, label: string): Rule<Name> => ({
  name,
  checks: [
    { checkType: 'notnull', error: `请输入${label}` },
    { checkType: 'string', checkRule: '3,', error: `${label}3个字符以上` },
  ],
})

/** The form and the service ask for the same. */
export const wishRules: readonly Rule<keyof WishForm>[] = [
  phoneRule('phone', '请输入联系电话', '请输入正确的手机号'),
  written('weixin', '联系微信'),
  written('remark', '愿望描述'),
]
