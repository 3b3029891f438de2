import { textLinks } from '@/components/texts/textLinks'
import { isFormatted, withPlainText } from '@/libs/plainText'
import type { Reply } from './ticketRecord'

/** Links, all other tags, and codes of characters. Of these, only `&amp;` may belong to a web address. */
const MARKUP = /(<a\b.*?<\/a>|<[^<>]*>|&(?!amp;|#38;)#?\w+;)/is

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
        .split(MARKUP)
        .map((part, index) => (index % 2 ? part : linked(part)))
        .join('')
    : undefined

/** Only customer service can format its replies. */
export const readReply = (sent: Reply): Reply => ({
  ...withPlainText(sent, 'data'),
  html: sent.userid ? undefined : formatted(sent.data),
})
