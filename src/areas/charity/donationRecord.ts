/** What fans have given in the name of their stars, here or elsewhere, and how the stars stand by it. */

/** The ranking of all donations; every other one counts the latest of them. */
export const OVERALL = 1
export const RISING = 2
/** The same ranking, as the charity home page requests it. */
export const RISING_HOME = 0

interface Standing {
  /** Points: one for each yuan, and some for what is no money. */
  score: number
  /** Yuan. */
  amount: number
  /** How many donations. */
  times: number
}

export interface RankedStar extends Standing {
  /** From 1 on; stars with the same score share it. */
  rank: number
  starid: number
  star: string
  avatar: string
}

/** What a fan has given for a star. Who wants to stay unknown has no id, name or picture here. */
export interface Contributor extends Standing {
  userid: number
  user: { nick: string; avatar: string }
}

/** A star in whose name a project has got money. */
export interface ProjectStar {
  starid: number
  star: string
  avatar: string
  amount: number
  /** Its place, if the service has counted them. */
  rank?: number
}

/** What staff say to a proof. */
export const WAITING = 0
export const VERIFIED = 1
export const REFUSED = 2

/** A donation for a star: one that was made here, or the proof of another. */
export interface ProofRow {
  id: number
  status: number
  /** The project's id, and its name. */
  gyproject: number
  gyprojects: string
  gyorgs: string
  /** What was given, in words. */
  goods: string
  nickname: string
  addtime: number
  ads: string
  /** Not empty when it was given to a project in the app. */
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
  /** Points in all, and the number of donations by the id of their type. */
  stats: { score: number; [type: number]: number }
  /** How many donations. */
  tsize: number
  sharetext: string
}

/** An organisation, or a project of it, that a proof can name. */
export interface CharityUnit {
  id: number
  name: string
}

/** A proof as it is sent. Of `goods` and `amount` one is empty. */
export interface Proof {
  starid: number
  /** The day, such as `2026-12-24`. */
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

/** An organisation and its project, or another project of one that is there, for the list. */
export interface UnitProposal {
  title: string
  contact: string
  icon: string
  name: string
  ads: string
  gyobject: number
}
