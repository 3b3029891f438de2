/** Chat messages must not contain links to other sites. */
const LINK = /[-a-z0-9]+\.(com|net|club|cc|me|info)/

export const holdsLink = (text: string) => LINK.test(text.replace(/\s/g, ''))
