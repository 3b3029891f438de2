import type { PictureSize } from '@/state/configSrv'
import { defineModule } from '@/state/defineModule'

export interface PictureComment {
  id: number
  userid: number
  user: { userid: number; nick: string; avatar: string }
  text: string
}

/** A picture that somebody posted in the community of a star. */
export interface PicturePost {
  id: number
  starid: number
  userid: number
  /** The smaller picture for lists; empty when there is only `src`. */
  ads: string
  src: string
  lsize?: PictureSize | null
  marks: string
  stime: number
  likes: number
  islike: number
  comments: number
  /** Featured by the editors; own work of a certified writer. */
  quality?: unknown
  original?: unknown
  /** The latest comments, on rows of a list. */
  list?: PictureComment[]
}

/** Picture posts of the star communities. */
export const useMediav2Srv = defineModule('mediav2Srv', () => ({}), {})
