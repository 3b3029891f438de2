import { APIPATH } from '@/libs/config'
import { call, parseAttachments, write } from '@/libs/core'
import { emit } from '@/platform/events'
import type { PictureSize } from '@/state/configSrv'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import { snapshot, updateRecord, type RecordsById } from '@/state/recordsById'
import type { RowList } from '@/state/loads'
import { readComment, type PictureComment } from './commentSrv'

/** Where a tag stands, in rpx of the picture drawn 750 wide: from its left edge, and down from its bottom edge. */
export interface TagPlace {
  x: number
  y: number
}

/** A tag on a picture. `id` is that of its place there, `tagid` that of the tag itself. */
export interface PictureTag {
  id: number
  tagid: number
  name: string
  pos: TagPlace
  /** Who put it there. */
  userid: number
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
  /** Not known of a row that was made for nobody in particular. */
  islike?: number
  comments: number
  /** Featured by the editors; own work of a certified writer. */
  quality?: unknown
  original?: unknown
  /** The latest comments, on rows of a list. */
  list?: PictureComment[]

  /* What only the full record tells. */
  user?: { userid: number; avatar: string }
  tags?: PictureTag[]
  /** What the camera wrote into it. */
  attribute?: Record<string, unknown>
  /** 1 when the user follows the author, and when they have paid for the original. */
  isfocus?: number
  download?: number
}

export interface PictureFilter extends PagingArgs {
  /** Pictures of one fan, or of one star; 0 for all. */
  userid?: number
  starid?: number
  query?: string
  /** 0 the newest, 1 the most popular, 2 those of people whom the user follows. */
  sorts?: number
}

export type PictureList = RowList<PicturePost, PictureFilter>

/** What the picture page goes through: a list, how it was asked for, and where to begin. */
export interface Swiper {
  /** Either a list that goes on, or some pictures, behind which those of all stars follow. */
  of?: PictureList
  list?: readonly PicturePost[]
  args?: PictureFilter
  index: number
}

/** A picture as it is posted: the path of the uploaded file, and what its author says about it. */
export interface NewPicture {
  ads: string
  src: string
  nsize: number
  lsize: PictureSize
  marks: string
  /** 1 when it also stands among the pictures of all stars. */
  issquare: number
  original: number
  attribute: object | null
  tags: Pick<PictureTag, 'tagid' | 'name' | 'pos'>[]
}

/** Records inside the record come as JSON text. */
type SentPost = Omit<PicturePost, 'lsize' | 'attribute'> & {
  lsize?: string | PictureSize | null
  attribute?: string | PicturePost['attribute']
}

const readSize = (sent: SentPost['lsize']): PictureSize => ({
  width: 0,
  height: 0,
  ...(typeof sent === 'string' ? parseAttachments<PictureSize>(sent) : sent),
})

const readTags = (sent: SentPost['attribute']) =>
  typeof sent === 'string' ? parseAttachments<Record<string, unknown>>(sent) : sent

/**
 * Picture posts of the star communities. A picture is one record, however many lists show it: what comes
 * back about it is seen in all of them. The lists themselves belong to their pages: see `usePictures`.
 */
export const useMediav2Srv = defineModule(
  'mediav2Srv',
  () => ({
    known: {} as RecordsById<PicturePost>,
    /** Those that the user has deleted or hidden. */
    gone: [] as number[],
    /** Handed over to the picture page that opens next. */
    swiper: null as Swiper | null,
  }),
  {
    /** Gives the one record of a picture, with what has arrived about it; `asked` is how all stood before. */
    know(
      { lsize, attribute, list, ...sent }: SentPost,
      asked?: RecordsById<PicturePost>,
    ): PicturePost | undefined {
      const post: PicturePost = {
        ...sent,
        lsize: readSize(lsize),
        ...(attribute !== undefined && { attribute: readTags(attribute) }),
        ...(list && { list: list.filter(Boolean).map(readComment) }),
      }
      return updateRecord(this.known, post, asked)
    },

    /** The user has deleted or hidden a picture: it is gone from every list. */
    forget(id: number) {
      this.gone.push(id)
      delete this.known[id]
      emit('onPictureGone', id)
    },

    /** Completes the record of a picture. */
    async doDetail(args: { id: number }): Promise<PicturePost | undefined> {
      const asked = snapshot(this.known)
      const reply = await call<{ datas: SentPost }>(APIPATH.starv2_mediadetail, args)
      return reply?.datas && this.know(reply.datas, asked)
    },

    doPublish: (post: { starid: number; medias: NewPicture[] }) =>
      write(APIPATH.starv2_mediapub, post),

    /** Deletes an own picture, or reports that of somebody else. */
    doDelete: (args: { id: number; remark: string }) => write(APIPATH.starv2_mediadelete, args),

    /** Somebody has said something about a picture, maybe in the thread of a comment. */
    commented(id: number, lineid = 0) {
      const post = this.known[id]
      if (!post) return
      post.comments++
      const line = post.list?.find((row) => row.id === lineid)
      if (line) line.comments++
    },

    /** A picture has so many comments by now. */
    counted(id: number, comments: number) {
      const post = this.known[id]
      if (post) post.comments = comments
    },

    /** A tag was taken off a picture; `id` is that of its place there. */
    delTag(mediaid: number, id: number) {
      const post = this.known[mediaid]
      if (post) post.tags = post.tags?.filter((tag) => tag.id !== id)
    },

    /** The user has paid for the original. */
    downLoad(id: number) {
      const post = this.known[id]
      if (post) post.download = 1
    },

    /** The user follows somebody (1) or no longer (0): all their pictures say so. */
    follow(userid: number, isfocus: 0 | 1) {
      for (const post of Object.values(this.known))
        if (post.userid === userid) post.isfocus = isfocus
    },

    go2Detail(swiper: Swiper) {
      this.swiper = swiper
    },
  },
)
