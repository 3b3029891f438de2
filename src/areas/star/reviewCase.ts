/** A change to what all fans of a star share, which somebody has suggested and others decide about. */

export const PROFILE = 1
export const EVENT = 2
export const PLACE = 3
export const TAG = 4
export const PICTURE = 5

/** What a suggestion is about: a star's profile, one of its events, a picture's event, a tag, a picture. */
export type CaseKind = typeof PROFILE | typeof EVENT | typeof PLACE | typeof TAG | typeof PICTURE

export const OPEN = 0
export const GRANTED = 1
export const REFUSED = 2

export interface ReviewCase {
  id: number
  starid: number
  reftype: CaseKind
  title: string
  /** Over the suggestion in the list of one's own. */
  tab: string
  stime: string
  status: typeof OPEN | typeof GRANTED | typeof REFUSED
  /** What stands there now, and what is suggested; the fields depend on the kind. */
  odatas: Record<string, unknown>
  datas: Record<string, unknown>
}
