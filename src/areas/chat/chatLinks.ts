/** What is said in chats must not lead people away from here. */
const LINK = /[-a-z0-9]+\.(com|net|club|cc|me|info)/

export const holdsLink = (text: string) => LINK.test(text.replace(/\s/g, ''))
