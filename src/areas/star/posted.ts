/** What people post, as the `reftype` of a like or a filter tells it. */
export const POSTED = {
  PICTURE: 2,
  /** What somebody said about a picture. */
  COMMENT: 3,
  /** In the anonymous forum. */
  FORUM: 4,
} as const

export type Likeable = typeof POSTED.PICTURE | typeof POSTED.COMMENT
export type Hideable = typeof POSTED.PICTURE | typeof POSTED.FORUM
