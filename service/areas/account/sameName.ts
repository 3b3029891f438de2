import { text } from '../../core/area'

/**
 * Reads a typed name, without control characters and direction marks. Nobody sees them, but they can reverse the other
 * characters, so that one name looks like another.
 */
export const nameFrom = (value: unknown) =>
  text(value)
    .replace(/[\p{Cc}\p{Bidi_Control}]/gu, '')
    .trim()

/** Returns the visible part of a name, without blanks and invisible characters. U+2800 is a blank in Braille. */
const asSeen = (name: string) =>
  name
    .normalize('NFKC')
    .replace(/[\s\u2800\p{Cf}\p{Default_Ignorable_Code_Point}]/gu, '')
    .toLowerCase()

/** Whether two names look the same, so that one user could impersonate the other. */
export const isSameName = (one: string, other: string) => asSeen(one) === asSeen(other)

/** Whether a name contains certain words, even if invisible characters separate them. */
export const holdsWords = (name: string, words: string) => asSeen(name).includes(asSeen(words))
