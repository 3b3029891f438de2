/** What people talk about, as the `reftype` of a conversation and the `oreftype` of its messages tell it. */
export const TALK = {
  /** A task or a service of the skill market, and second-hand goods: two people talk about them. */
  TASK: 1,
  SERVICE: 2,
  GOODS: 3,
  /** The chat room of a star, where everybody talks. */
  ROOM: 4,
} as const

/** Stands for what a conversation is about when that is nothing in particular. */
export const NO_ITEM = 99999999
