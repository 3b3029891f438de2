import type { Rule } from '@/libs/validator'

/** The checks that many forms share, for the field by the given name. */

export const phoneRule = <Name extends string>(
  name: Name,
  missing = '请输入手机号码',
  wrong = '输入手机号码格式错误',
): Rule<Name> => ({
  name,
  checks: [
    { checkType: 'notnull', error: missing },
    { checkType: 'phoneno', error: wrong },
  ],
})

/** Where a certificate goes. */
export const emailRule = <Name extends string>(name: Name): Rule<Name> => ({
  name,
  checks: [
    { checkType: 'notnull', error: '请填写邮箱地址' },
    { checkType: 'email', error: '邮箱地址格式错误' },
  ],
})

/** A new password, typed twice. Blanks don't count for its length, but belong to it. */
export const passwordRule = <Name extends string>(name: Name, again: string): Rule<Name> => ({
  name,
  checks: [
    { checkType: 'notnull', error: '请输入密码' },
    { checkType: 'same', checkRule: again, error: '两次输入的密码不一致，请重新输入' },
    { checkType: 'string', checkRule: '6,64', error: '密码长度应该在6-64字符之间' },
  ],
})

/** The password that somebody has, or gets with their first number or mailbox. */
export const ownPasswordRule = <Name extends string>(name: Name): Rule<Name> => ({
  name,
  checks: [{ checkType: 'reg', checkRule: '^[^]{6,}$', error: '输入的密码至少6个字符' }],
})

export const codeRule = <Name extends string>(name: Name): Rule<Name> => ({
  name,
  checks: [
    { checkType: 'notnull', error: '请输入短信验证码' },
    {
      checkType: 'reg',
      checkRule: '^\\d{4,5}$',
      error: '短信验证码应为数字且4-5个字符之间',
    },
  ],
})
