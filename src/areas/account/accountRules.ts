import type { Rule } from '@/libs/validator'

/** Validation rules that several forms share. Each takes the name of the field. */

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

/** Email address that receives a certificate. */
export const emailRule = <Name extends string>(name: Name): Rule<Name> => ({
  name,
  checks: [
    { checkType: 'notnull', error: '请填写邮箱地址' },
    { checkType: 'email', error: '邮箱地址格式错误' },
  ],
})

/** A new password and its repetition. Spaces are part of the password, but do not count towards its length. */
export const passwordRule = <Name extends string>(name: Name, again: string): Rule<Name> => ({
  name,
  checks: [
    { checkType: 'notnull', error: '请输入密码' },
    { checkType: 'same', checkRule: again, error: '两次输入的密码不一致，请重新输入' },
    { checkType: 'string', checkRule: '6,64', error: '密码长度应该在6-64字符之间' },
  ],
})

/** The user's current password, or the one they set when they bind their first phone number or email address. */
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
