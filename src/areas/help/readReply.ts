import { textLinks } from '@/components/texts/textLinks'
import { isFormatted, withPlainText } from '@/libs/plainText'
import type { Reply } from './ticketRecord'

/** Links, and all other tags. */
const TAGS = /(<a\b.*?<\/a>|<[^<>]*>)/is

const linked = (text: string) =>
  textLinks(text)
    .map(({ text: words, link }) => (link ? `<a href="${link}">${words}</a>` : words))
    .join('')

/**
 * Returns the HTML of a formatted reply, with a link for each web address in its text. Returns nothing for a plain one.
 */
const formatted = (sent: string): string | undefined =>
  isFormatted(sent)
    ? sent
        .split(TAGS)
        .map((part, index) => (index % 2 ? part : linked(part)))
        .join('')
    : undefined

/** Only customer service can format its replies. */
export const readReply = (sent: Reply): Reply => ({
  ...withPlainText(sent, 'data'),
  html: sent.userid ? undefined : formatted(sent.data),
})
