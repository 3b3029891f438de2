import { APIPATH } from '@/libs/config'
import { call, parseAttachments, submit, write } from '@/libs/core'
import { defineModule } from '@/state/defineModule'

export interface CommentUser {
  userid: number
  nick: string
  avatar: string
}

/** What somebody said about a picture, or answered to somebody else. */
export interface PictureComment {
  id: number
  userid: number
  user: CommentUser
  touserid?: number
  /** Who was answered. */
  touser?: CommentUser
  text: string
  stime: number
  likes: number
  islike: number
  /** Answers in its thread, and the first of them. */
  comments: number
  childrens?: PictureComment[]
}

/** A picture, or the thread of one comment about it. */
export interface CommentPlace {
  starid: number
  refid: number
  reftype: 1
  lineid: number
}

/** What somebody is writing, and whom it answers: a comment, or somebody in its thread. */
export interface Draft {
  text: string
  line?: PictureComment
  reply?: PictureComment
}

export interface NewComment extends CommentPlace {
  /** The row that is answered; 0 for the picture, or for the comment that began the thread. */
  pid: number
  text: string
  user: CommentUser
  /** The author of the row that is answered, or of the picture. */
  touser: CommentUser
}

/** People come as JSON text. */
const readUser = (sent: unknown): CommentUser => ({
  userid: 0,
  nick: '',
  avatar: '',
  ...(typeof sent === 'string' ? parseAttachments<CommentUser>(sent) : (sent as CommentUser)),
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

/** What fans say about pictures. The lists belong to the pages that show them. */
export const useCommentSrv = defineModule(
  'commentSrv',
  () => ({ drafts: {} as Record<string, Draft> }),
  {
    /** What is being written about a picture, or in a thread: it is there still when its sheet opens again. */
    draftOf({ refid, lineid }: Pick<CommentPlace, 'refid' | 'lineid'>): Draft {
      const key = `${refid}/${lineid}`
      this.drafts[key] ??= { text: '' }
      const draft = this.drafts[key]
      // Without a word nobody is answered yet.
      if (!draft.text) Object.assign(draft, { line: undefined, reply: undefined })
      return draft
    },

    async doDetail(args: CommentPlace): Promise<PictureComment | undefined> {
      const reply = await call<{ datas: PictureComment }>(APIPATH.starv2_cmttdetail, args)
      return reply?.datas && readComment(reply.datas)
    },

    /** Gives the id of what was said. */
    async doPublish(comment: NewComment): Promise<number | undefined> {
      return (await submit<{ id: number }>(APIPATH.starv2_commentpub, comment))?.id
    },

    doDelete: (args: { starid: number; id: number }) => write(APIPATH.starv2_commentdel, args),
  },
)
