/** Questions of the study quiz: parsing, checking answers and highlighting hints. */

export const FILL_IN = 1
export const CHOICE = 2

interface Asked {
  id: number
  /** Explanation of the answer, as HTML. Some questions have none. */
  remark?: string
  /** Author of the question. */
  original?: string
  /** Number of users who have studied the question. */
  stats: number
}

export type Question = Asked &
  (
    | { type: typeof FILL_IN; subject: string[]; answer: string[] }
    /** `answer` has the indexes of the correct options. */
    | { type: typeof CHOICE; subject: string; options: string[]; answer: number[] }
  )

/** The user's answer: the characters of each blank, or the indexes of the selected options. */
export interface Answer {
  blanks: string[][]
  chosen: number[]
}

const BLANK = /^\[\*(\d+)\*\]$/

/** Part of a sentence: text, or a blank with its number of boxes. */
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

/** Fills the boxes from index `from` on with the typed characters. */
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

/** Returns the correct answer in the format of the service. */
export const answerText = ({ type, answer }: Question): string =>
  type === CHOICE ? inOrder(answer) : answer.join()

/** Colours the first occurrence of a text in HTML. Ignores matches inside tags. */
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

/** Returns the explanation with the answer highlighted. */
export function hintOf(question: Question): string {
  const { remark = '' } = question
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
