/** Suggested changes to data that all fans of a star share. Other fans vote on them. */

export const PROFILE = 1
export const EVENT = 2
export const PLACE = 3
export const TAG = 4
export const PICTURE = 5

/** Data that a suggestion can change: a star's profile, one of its events, the event of a picture, a tag, or a picture. */
export type CaseKind = typeof PROFILE | typeof EVENT | typeof PLACE | typeof TAG | typeof PICTURE

export const OPEN = 0
export const GRANTED = 1
export const REFUSED = 2

export interface ReviewCase {
  id: number
  starid: number
  reftype: CaseKind
  title: string
  /** Heading in the user's own list of suggestions. */
  tab: string
  stime: string
  status: typeof OPEN | typeof GRANTED | typeof REFUSED
  /** The current (`odatas`) and the suggested state (`datas`). The fields depend on the kind. */
  odatas: Record<string, unknown>
  datas: Record<string, unknown>
}
