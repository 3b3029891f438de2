import { hostOf } from '@/libs/core'

/** Part of a text: plain text, or a link with the host that it leads to. */
export interface TextPart {
  text: string
  link?: string
}

/** Web address without the punctuation that follows it in a sentence. */
const ADDRESS = /https?:\/\/[-\w+&@#/%?=~|!:,.;]*[-\w+&@#/%=~|]/g

/** Splits a user's text at its web addresses. */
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
