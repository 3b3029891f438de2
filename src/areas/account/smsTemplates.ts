/**
 * The templates of the SMS provider. A code is good only for what its template says: the form that
 * asks for it names the template (`sendtpl`), and the service checks it.
 */
export const smsTemplates = {
  register: import.meta.env.VITE_SMS_REGISTER as string,
  /** Every check of a person who has an account. */
  verify: import.meta.env.VITE_SMS_VERIFY as string,
}

/** Sent with `smsid` 0 instead of a code, while an earlier check is still valid. */
export const CHECKED_CODE = import.meta.env.VITE_SMS_CHECKED as string

export type CodePurpose = keyof typeof smsTemplates
