/** Domain of the email addresses that can be used to sign in. It belongs to the service. */
export const MAIL_SUFFIX = `@${import.meta.env.VITE_MAIL_DOMAIN as string}`
