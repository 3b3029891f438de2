/**
 * Templates of the SMS provider. A code is valid only for the purpose of its template. The form sends the template as
 * `sendtpl`, and the service checks it.
 */
export const smsTemplates = {
  register: import.meta.env.VITE_SMS_REGISTER as string,
  /** For all checks of users who already have an account. */
  verify: import.meta.env.VITE_SMS_VERIFY as string,
}

/** Sent with `smsid` 0 instead of a code while an earlier check is still valid. */
export const CHECKED_CODE = import.meta.env.VITE_SMS_CHECKED as string

export type CodePurpose = keyof typeof smsTemplates
