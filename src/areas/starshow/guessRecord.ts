import type { ShowStar } from './starshowSrv'

/** Fans guess for coins how a talent show ends, and share the pool when they are right. */

/** What people guess about a talent show: its dormitories (1), or who debuts (2). */
export type GuessKind = 1 | 2
export const guessKinds: Record<GuessKind, string> = { 1: '猜宿舍', 2: '猜出道' }

export interface GuessSubject {
  id: number
  /** How many stars a guess names. */
  nsize: number
  /** What a share costs, and what all shares have cost together. */
  coins: number
  ttlcoins: number
  /** When the result is known. */
  expire: number
}

/** What can be guessed, by talent show. */
export type Guesses = Record<number, Partial<Record<GuessKind, { data?: GuessSubject }>>>

/** Whether a guess was right (1) or wrong (2); nobody knows yet for 0. */
export type GuessResult = 0 | 1 | 2

/** Somebody's guess, for whom it passes by. */
export interface PassingGuess {
  user: { nick: string }
  /** How many shares they put on it. */
  nsize: number
}

/** Stars that were named together, and how often. */
export interface GuessCount {
  status: GuessResult
  size: number
  stars: ShowStar[]
}

/** One's own guess. */
export interface OwnGuess {
  status: GuessResult
  /** The talent show. */
  tag: { icon: string }
  stime: number
  nsize: number
  stars: ShowStar[]
}

/** Subjects by kind, those that are over as well. */
export type GuessTitles = Record<GuessKind, { list: { id: number; title: string }[] }>

/** What those who are right share: a fifth of the stakes stays with the house. */
export const poolOf = (staked: number) => Math.floor((staked * 4) / 5)

/** The subjects of a talent show, each with its kind. */
export const subjectsOf = (guesses: Guesses, tagid: number | string) =>
  ([1, 2] as const).flatMap((kind) => {
    const subject = guesses[Number(tagid)]?.[kind]?.data
    return subject ? [{ ...subject, kind }] : []
  })
