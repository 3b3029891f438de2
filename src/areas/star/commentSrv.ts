import { APIPATH } from '@/libs/config'
import { call, parseAttachments, submit, write } from '@/libs/core'
import { defineModule } from '@/state/defineModule'

export interface CommentUser {
  userid: number
  nick: string
  avatar: string
}

/** A comment about a picture, or a reply to another comment. */
export interface PictureComment {
  id: number
  userid: number
  user: CommentUser
  touserid?: number
  /** The user who is answered. */
  touser?: CommentUser
  text: string
  stime: number
  likes: number
  islike: number
  /** Number of replies in the thread. `childrens` has the first ones. */
  comments: number
  childrens?: PictureComment[]
}

/** Where comments belong: to a picture, or to the thread of one comment (`lineid`). */
export interface CommentPlace {
  starid: number
  refid: number
  reftype: 1
  lineid: number
}

/** An unsent comment. It may answer a comment (`line`), or a reply in the thread of that comment (`reply`). */
export interface Draft {
  text: string
  line?: PictureComment
  reply?: PictureComment
}

export interface NewComment extends CommentPlace {
  /** Id of the answered comment; 0 for the picture itself, and for the first comment on the page of its thread. */
  pid: number
  text: string
  user: CommentUser
  /** The author of the answered comment, or of the picture. */
  touser: CommentUser
}

/** The service sends users as JSON text. */
const readUser = (sent: CommentUser | string): CommentUser => ({
  userid: 0,
  nick: '',
  avatar: '',
  ...parseAttachments<CommentUser>(sent),
})

export function readComment(sent: PictureComment): PictureComment {
  const { user, touser, childrens } = sent
  return {
    ...sent,
    user: readUser(user),
    ...(touser && { touser: readUser(touser) }),
    ...(childrens && { childrens: childrens.filter(Boolean).map(readComment) }),
  }
}

/** Comments about pictures. The lists belong to the pages that show them. */
export const useCommentSrv = defineModule(
  'commentSrv',
  () => ({ drafts: {} as Record<string, Draft> }),
  {
    /** Returns the draft for a picture or a thread. It is kept when its sheet closes. */
    draftOf({ refid, lineid }: Pick<CommentPlace, 'refid' | 'lineid'>): Draft {
      const key = `${refid}/${lineid}`
      this.drafts[key] ??= { text: '' }
      const draft = this.drafts[key]
      // An empty draft doesn't answer anybody yet.
      if (!draft.text) Object.assign(draft, { line: undefined, reply: undefined })
      return draft
    },

    async doDetail(args: CommentPlace): Promise<PictureComment | undefined> {
      const reply = await call<{ datas: PictureComment }>(APIPATH.starv2_cmttdetail, args)
      // Some services send an empty record for a comment that doesn't exist.
      return reply?.datas?.userid ? readComment(reply.datas) : undefined
    },

    /** Publishes a comment and returns its id, which some services omit. */
    doPublish: (comment: NewComment) => submit<{ id?: number }>(APIPATH.starv2_commentpub, comment),

    doDelete: (args: { starid: number; id: number }) => write(APIPATH.starv2_commentdel, args),
  },
)
