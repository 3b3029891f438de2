/** Records of donations in the name of a star, made in the app or elsewhere, and of the rankings based on them. */

/** Ranking types: `OVERALL` counts all donations, `RISING` only recent ones. */
export const OVERALL = 1
export const RISING = 2
/** Value for `RISING` in requests of the charity home page. */
export const RISING_HOME = 0

interface Standing {
  /** Points: one per yuan, and some for donated goods. */
  score: number
  /** Total in yuan. */
  amount: number
  /** Number of donations. */
  times: number
}

export interface RankedStar extends Standing {
  /** Starts at 1. Stars with the same score have the same rank. */
  rank: number
  starid: number
  star: string
  avatar: string
}

/** A fan's donations for a star. Anonymous donors have no id, name or picture. */
export interface Contributor extends Standing {
  userid: number
  user: { nick: string; avatar: string }
}

/** A star in whose name a project received donations. */
export interface ProjectStar {
  starid: number
  star: string
  avatar: string
  amount: number
  /** Missing if the service sends no ranks. */
  rank?: number
}

/** Review states of a proof. */
export const WAITING = 0
export const VERIFIED = 1
export const REFUSED = 2

/** A donation in the name of a star: made in the app, or made elsewhere and proved by an upload. */
export interface ProofRow {
  id: number
  status: number
  /** Id and name of the project. */
  gyproject: number
  gyprojects: string
  gyorgs: string
  /** Description of the donated goods or amount. */
  goods: string
  nickname: string
  addtime: number
  ads: string
  /** Order number. Empty unless the donation was made in the app. */
  ordstr: string
}

export interface DonationCertificate extends Pick<
  ProofRow,
  'gyprojects' | 'goods' | 'nickname' | 'gyorgs' | 'addtime'
> {
  star: string
  thumbs: string[]
  sharetext: string
}

export interface StarCharity {
  star: string
  avatar: string
  rank: number
  /** Total points, and the number of donations per charity type. */
  stats: { score: number; [type: number]: number }
  /** Number of donations. */
  tsize: number
  sharetext: string
}

/** An organisation or a project that can be selected in a proof. */
export interface CharityUnit {
  id: number
  name: string
}

/** A proof as sent to the service. Either `goods` or `amount` is empty. */
export interface Proof {
  starid: number
  /** Date of the donation, such as `2026-12-24`. */
  addtime: string
  gyobject: number
  gyobjects: string
  gyorg: number | ''
  gyorgs: string
  gyproject: number | ''
  gyprojects: string
  goods: string
  amount: string
  desc: string
  thumbs: string[]
}

/** Proposal for a new organisation with a project, or for a new project of a listed organisation. */
export interface UnitProposal {
  title: string
  contact: string
  icon: string
  name: string
  ads: string
  gyobject: number
}
