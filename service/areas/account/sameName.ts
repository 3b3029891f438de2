/** A name without what nobody sees in it: blanks, invisible characters and marks of direction. */
const asSeen = (name: string) =>
  name
    .normalize('NFKC')
    .replace(/[\s\p{Cf}\p{Default_Ignorable_Code_Point}]/gu, '')
    .toLowerCase()

/** Whether two names look the same, so that one could pass for the other. */
export const isSameName = (one: string, other: string) => asSeen(one) === asSeen(other)

/** Whether a name has certain words in it, also when invisible characters part them. */
export const holdsWords = (name: string, words: string) => asSeen(name).includes(asSeen(words))
