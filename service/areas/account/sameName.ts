/** Returns the visible part of a name, without blanks, invisible characters and direction marks. */
const asSeen = (name: string) =>
  name
    .normalize('NFKC')
    .replace(/[\s\p{Cf}\p{Default_Ignorable_Code_Point}]/gu, '')
    .toLowerCase()

/** Whether two names look the same, so that one user could impersonate the other. */
export const isSameName = (one: string, other: string) => asSeen(one) === asSeen(other)

/** Whether a name contains certain words, even if invisible characters separate them. */
export const holdsWords = (name: string, words: string) => asSeen(name).includes(asSeen(words))
