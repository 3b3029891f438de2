import { emotionList } from '@/libs/constants'

export interface Emoticon {
  name: string
  src: string
}

const positions = new Map(emotionList.map((name, index) => [name, index]))

/** Splits a text at its emoticons. `[#name;]` is an emoticon if the name is known, otherwise it stays text. */
export function splitEmoticons(text: string): (string | Emoticon)[] {
  return text
    .split(/(\[#\S{1,3};\])/)
    .filter(Boolean)
    .map((piece) => {
      const name = /^\[#(\S{1,3});\]$/.exec(piece)?.[1] ?? ''
      const position = positions.get(name)
      return position === undefined ? piece : { name, src: `/emoji/emotion/${position}.gif` }
    })
}
