/** A question of the study quiz: how it reads, when it is answered right, and what its hint marks. */

export const FILL_IN = 1
export const CHOICE = 2

interface Asked {
  id: number
  /** HTML that explains the answer. */
  remark: string
  /** Who thought of it. */
  original?: string
  /** How many have studied it. */
  stats: number
}

export type Question = Asked &
  (
    | { type: typeof FILL_IN; subject: string[]; answer: string[] }
    /** The positions of the right options. */
    | { type: typeof CHOICE; subject: string; options: string[]; answer: number[] }
  )

/** What somebody has answered: a list of boxes for each blank, or the positions of the chosen options. */
export interface Answer {
  blanks: string[][]
  chosen: number[]
}

const BLANK = /^\[\*(\d+)\*\]$/

/** A piece of a sentence: words, or a blank of so many boxes. */
export type Segment = { words: string } | { blank: number; boxes: number }

export function segmentsOf(subject: readonly string[]): Segment[] {
  let blank = 0
  return subject.map((words) => {
    const [, boxes] = BLANK.exec(words) ?? []
    return boxes ? { blank: blank++, boxes: Number(boxes) } : { words }
  })
}

export function emptyAnswer(question: Question): Answer {
  const segments = question.type === FILL_IN ? segmentsOf(question.subject) : []
  const blanks = segments.flatMap((segment) =>
    'blank' in segment ? [Array.from({ length: segment.boxes }, () => '')] : [],
  )
  return { blanks, chosen: [] }
}

/** Spreads what was typed over the boxes from one on, a character each. */
export function fillFrom(boxes: readonly string[], from: number, typed: string): string[] {
  const characters = Array.from(typed.trim())
  return boxes.map((box, index) => characters[index - from] ?? box)
}

const inOrder = (positions: readonly number[]) => [...positions].map(Number).sort().join()

export function isRight(question: Question, { blanks, chosen }: Answer): boolean {
  if (question.type === CHOICE) return inOrder(chosen) === inOrder(question.answer)
  return (
    question.type === FILL_IN &&
    blanks.every((boxes, index) => boxes.join('') === String(question.answer[index]))
  )
}

/** The answer as it is sent. */
export const answerText = ({ type, answer }: Question): string =>
  type === CHOICE ? inOrder(answer) : answer.join()

/** Colours the first place of some words in a text with tags, and never a piece of a tag. */
function mark(html: string, words: string, color: string): string {
  const parts = html.split(/(<[^>]*>)/)
  const found = words
    ? parts.findIndex((part, index) => index % 2 === 0 && part.includes(words))
    : -1
  if (found < 0) return html
  parts[found] = parts[found]!.replace(
    words,
    () => ` <span style="color:${color}">${words}</span> `,
  )
  return parts.join('')
}

const INK = '#26262b'
const RED = '#d42c25'

/** The explanation, in which the answer stands out. */
export function hintOf(question: Question): string {
  const { remark } = question
  if (question.type === FILL_IN) {
    const known = segmentsOf(question.subject).flatMap((segment) =>
      'words' in segment ? [segment.words.trim()] : [],
    )
    const marked = known.reduce((html, words) => mark(html, words, INK), remark)
    return `<div style="color:${RED}">${marked}</div>`
  }
  if (question.type !== CHOICE) return remark
  const right = question.answer.map((position) =>
    (question.options[position] ?? '').replace(/^[A-Z]\./, '').trim(),
  )
  return right.reduce((html, words) => mark(html, words, RED), remark)
}
