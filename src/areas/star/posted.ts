/** Kinds of posts, as in the `reftype` of a like or a filter. */
export const POSTED = {
  PICTURE: 2,
  /** A comment about a picture. */
  COMMENT: 3,
  /** A post in the anonymous forum. */
  FORUM: 4,
} as const

export type Likeable = typeof POSTED.PICTURE | typeof POSTED.COMMENT
export type Hideable = typeof POSTED.PICTURE | typeof POSTED.FORUM
