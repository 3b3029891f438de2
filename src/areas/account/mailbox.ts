/** The mailboxes with which people sign in lie on the service's own mail domain. */
export const MAIL_SUFFIX = `@${import.meta.env.VITE_MAIL_DOMAIN as string}`
