import { hostOf } from '@/libs/core'

/** A piece of a text: plain words, or an address that can be opened, with the host to which it leads. */
export interface TextPart {
  text: string
  link?: string
}

/** An address ends before the comma or full stop of the sentence around it. */
const ADDRESS = /https?:\/\/[-\w+&@#/%?=~|!:,.;]*[-\w+&@#/%=~|]/g

/** Divides what somebody has written at the web addresses in it. */
export function textLinks(text: string): TextPart[] {
  const parts: TextPart[] = []
  let end = 0
  for (const { 0: link, index } of text.matchAll(ADDRESS)) {
    if (index > end) parts.push({ text: text.slice(end, index) })
    parts.push({ text: `网页链接（${hostOf(link)}）`, link })
    end = index + link.length
  }
  if (end < text.length) parts.push({ text: text.slice(end) })
  return parts
}
