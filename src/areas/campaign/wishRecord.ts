import { phoneRule } from '@/areas/account/accountRules'
import type { Rule } from '@/libs/validator'

/** A wish and the contact details of its owner. */
export interface WishForm {
  phone: string
  weixin: string
  remark: string
}

/** Review states of a wish. */
export const [WAITING, GRANTED, REFUSED] = [0, 1, 2] as const

export interface Wish extends WishForm {
  id: number
  ischeck: typeof WAITING | typeof GRANTED | typeof REFUSED
  /** Surcharge for a wish that is hard to grant; 0 for none. */
  money: number
  /** Id of the order that paid the surcharge; 0 until then. */
  bkorderid: number
  /** Id of the order of the wish itself. */
  orderid: number
}

const written = <Name extends string>(name: Name, label: string): Rule<Name> => ({
  name,
  checks: [
    { checkType: 'notnull', error: `请输入${label}` },
    { checkType: 'string', checkRule: '3,', error: `${label}3个字符以上` },
  ],
})

/** The form and the local service share these rules. `label` is that of the field for the wish itself. */
export const wishRules = (label = '愿望描述'): readonly Rule<keyof WishForm>[] => [
  phoneRule('phone', '请输入联系电话', '请输入正确的手机号'),
  written('weixin', '联系微信'),
  written('remark', label),
]
