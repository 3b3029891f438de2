import { composing } from '@/platform/fields'

/**
 * Tells whether a text ends with letters that the keyboard is still composing. Most are pinyin, which finds nothing
 * before it has become characters. On Android they may also be a Latin word, which ends only at the next blank.
 */
export const isSpelling = (text: string) => composing.value && /[^\p{Script=Han}\s]$/u.test(text)
