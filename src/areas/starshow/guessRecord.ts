import { withDefaults } from '@/libs/withDefaults'
import type { ShowStar } from './starshowSrv'

/** Fans stake coins on the outcome of a talent show. Those who guess right share the pool. */

/** Kinds of guesses: the dormitories of the contestants (1), or who debuts (2). */
export type GuessKind = 1 | 2
export const guessKinds: Record<GuessKind, string> = { 1: '猜宿舍', 2: '猜出道' }

export interface GuessSubject {
  id: number
  /** Number of stars in a guess. */
  nsize: number
  /** Price of a share (`coins`), and all coins staked so far (`ttlcoins`). */
  coins: number
  ttlcoins: number
  /** Time of the result, in seconds. */
  expire: number
}

/** Subjects to guess, by id of the talent show. */
export type Guesses = Record<number, Partial<Record<GuessKind, { data?: GuessSubject }>>>

/** 0 undecided, 1 right, 2 wrong. */
export type GuessResult = 0 | 1 | 2

/** A guess of another fan that moves across the card. */
export interface PassingGuess {
  user: { nick: string }
  /** Number of staked shares. */
  nsize: number
}

/** A combination of stars, and how often fans have guessed it. */
export interface GuessCount {
  status: GuessResult
  size: number
  stars: ShowStar[]
}

/** A guess of the signed-in user. */
export interface OwnGuess {
  status: GuessResult
  /** The talent show. Missing if it was deleted. */
  tag?: { icon: string }
  stime: number
  nsize: number
  stars: ShowStar[]
}

/** Subjects by kind, including finished ones. */
export type GuessTitles = Record<GuessKind, { list: { id: number; title: string }[] }>

/** Returns the coins that the winners share. The house keeps a fifth of the stakes. */
export const poolOf = (staked: number) => Math.floor((staked * 4) / 5)

/** The service may omit figures, such as the stakes before the first guess. */
const BLANK = { nsize: 0, coins: 0, ttlcoins: 0, expire: 0 }

/** Returns the subjects of a talent show with their kinds. */
export const subjectsOf = (guesses: Guesses, tagid: number | string) =>
  ([1, 2] as const).flatMap((kind) => {
    const subject = guesses[Number(tagid)]?.[kind]?.data
    return subject?.id ? [{ ...withDefaults(subject, BLANK), kind }] : []
  })
