import { APIPATH } from '@/libs/config'
import { call, parseAttachments, write } from '@/libs/core'
import { emit } from '@/platform/events'
import type { PictureSize } from '@/state/configSrv'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import { updateRecord, type RecordsById } from '@/state/recordsById'
import type { RowList } from '@/state/loads'
import { readComment, type PictureComment } from './commentSrv'

/**
 * Place of a tag on a picture that is drawn 750 rpx wide. `x` counts from the left edge. `y` counts down from the
 * bottom edge, so it is negative inside the picture.
 */
export interface TagPlace {
  x: number
  y: number
}

/** A tag on a picture. `id` identifies its use on this picture, `tagid` the tag itself. */
export interface PictureTag {
  id: number
  tagid: number
  name: string
  pos: TagPlace
  /** The user who added the tag. */
  userid: number
}

/** A picture that a user posted in the community of a star. */
export interface PicturePost {
  id: number
  starid: number
  userid: number
  /** A smaller version for lists; empty if there is only `src`. */
  ads: string
  src: string
  lsize?: PictureSize | null
  marks: string
  stime: number
  likes: number
  /** Missing in rows that are the same for all users. */
  islike?: number
  comments: number
  /** `quality`: a large file from a camera; `original`: the own work of a certified author. */
  quality?: unknown
  original?: unknown
  /** The latest comments. Only list rows have them. */
  list?: PictureComment[]

  /* The following fields are only in the full record. */
  user?: { userid: number; avatar: string }
  tags?: PictureTag[]
  /** Metadata that the camera stored in the file. */
  attribute?: Record<string, unknown>
  /** `isfocus`: 1 when the user follows the author; `download`: 1 when the user has paid for the original. */
  isfocus?: number
  download?: number
}

export interface PictureFilter extends PagingArgs {
  /** Pictures of one fan or of one star; 0 for all. */
  userid?: number
  starid?: number
  topicid?: number
  tagid?: number
  query?: string
  /** Tells the service that the user is searching. */
  isSearch?: boolean
  /** 0 newest first, 1 most popular first, 2 only from users whom the user follows. */
  sorts?: number
}

export type PictureList = RowList<PicturePost, PictureFilter>

/** Content of the picture page: a list with its filter, and the index of the first picture. */
export interface Swiper {
  /**
   * Either a list (`of`) that loads further pages, or fixed pictures (`list`). The pictures of all stars follow the
   * fixed ones.
   */
  of?: PictureList
  list?: readonly PicturePost[]
  args?: PictureFilter
  index: number
}

/** A picture in the form in which it is posted, with the paths of its uploaded files. */
export interface NewPicture {
  ads: string
  src: string
  nsize: number
  lsize: PictureSize
  marks: string
  /** 1 when the picture is also shown among the pictures of all stars. */
  issquare: number
  original: number
  attribute: object | null
  tags: Pick<PictureTag, 'tagid' | 'name' | 'pos'>[]
}

/** The service sends nested records as JSON text. */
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
 * Picture posts of the star communities. All lists share one record per picture, so an update is visible in each of
 * them. The lists belong to their pages: see `usePictures`.
 */
export const useMediav2Srv = defineModule(
  'mediav2Srv',
  () => ({
    known: {} as RecordsById<PicturePost>,
    /** Ids of pictures that the user has deleted or hidden. */
    gone: [] as number[],
    /** Input for the picture page that opens next. */
    swiper: null as Swiper | null,
  }),
  {
    /** Merges a received picture into its shared record, and returns that record. */
    know({ lsize, attribute, list, userid, ...sent }: SentPost): PicturePost {
      const author = userid || sent.user?.userid || this.known[sent.id]?.userid
      const post: PicturePost = {
        ...sent,
        userid: author ?? 0,
        lsize: readSize(lsize),
        ...(attribute !== undefined && { attribute: readTags(attribute) }),
        // A tag without a place can't be drawn. Some services send an empty list for it.
        ...(sent.tags && { tags: sent.tags.filter(({ pos }) => Number.isFinite(pos?.x)) }),
        ...(list && { list: list.filter(Boolean).map(readComment) }),
      }
      return updateRecord(this.known, post)
    },

    /** Removes a picture that the user has deleted or hidden from every list. */
    forget(id: number) {
      this.gone.push(id)
      delete this.known[id]
      emit('onPictureGone', id)
    },

    /** Loads the full record of a picture. */
    async doDetail(args: { id: number }): Promise<PicturePost | undefined> {
      const reply = await call<{ datas: SentPost }>(APIPATH.starv2_mediadetail, args, {
        handlesFailure: true,
        latest: true,
      })
      return reply?.datas?.id ? this.know(reply.datas) : undefined
    },

    doPublish: (post: { starid: number; medias: NewPicture[] }) =>
      write(APIPATH.starv2_mediapub, post),

    /** Deletes the user's own picture, or reports somebody else's. */
    doDelete: (args: { id: number; remark: string }) => write(APIPATH.starv2_mediadelete, args),

    /** Counts a new comment about a picture, and in the thread `lineid` if it belongs to one. */
    commented(id: number, lineid = 0) {
      const post = this.known[id]
      if (!post) return
      post.comments++
      const line = post.list?.find((row) => row.id === lineid)
      if (line) line.comments++
    },

    /** Updates the number of comments about a picture. */
    counted(id: number, comments: number) {
      const post = this.known[id]
      if (post) post.comments = comments
    },

    /** Adds saved tags to the record of a picture. */
    addTags(mediaid: number, tags: PictureTag[]) {
      const post = this.known[mediaid]
      if (post) post.tags = [...(post.tags ?? []), ...tags]
    },

    /** Removes a tag from the record of a picture. `id` identifies the tag's use on this picture. */
    delTag(mediaid: number, id: number) {
      const post = this.known[mediaid]
      if (post) post.tags = post.tags?.filter((tag) => tag.id !== id)
    },

    /** Marks the original of a picture as paid. */
    downLoad(id: number) {
      const post = this.known[id]
      if (post) post.download = 1
    },

    /** Updates all pictures of an author whom the user now follows (1) or no longer follows (0). */
    follow(userid: number, isfocus: 0 | 1) {
      for (const post of Object.values(this.known))
        if (post.userid === userid) post.isfocus = isfocus
    },

    go2Detail(swiper: Swiper) {
      this.swiper = swiper
    },
  },
)
