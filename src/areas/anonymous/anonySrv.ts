import { showOwnMessage } from '@/components/talk/ownMessage'
import { APIPATH } from '@/libs/config'
import {
  ask,
  call,
  getToken,
  parseAttachments,
  parseRows,
  submit,
  succeeded,
  timeStamp,
  write,
} from '@/libs/core'
import { getStorage, setStorage } from '@/platform/storage'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import { updateRecord, type RecordsById } from '@/state/recordsById'

/** A name and an avatar under which the user posts anonymously. */
export interface Persona {
  id?: number
  nick: string
  avatar: string
}

/** 1 posts under a persona, 0 under the user's own name. */
export type Identity = 0 | 1

/** An author as others see them. For a persona, the service sends another `userid` than the real one. */
export interface Speaker {
  nick: string
  avatar: string
  userid: number
}

export interface ForumPost {
  id: number
  userid: number
  user: Speaker
  title: string
  text: string
  thumbs: { src: string }[]
  addtime: number
  likes: number
  islike: number
  comments: number
  /** The latest replies, and the avatars of users who like the post. Loaded when the user scrolls near the post. */
  replys?: ForumReply[]
  users?: string[]
  /** When they were last requested, or when the post arrived without any. */
  ctime?: number
}

export interface ForumReply {
  id: number
  user: Speaker
  /** The user who is answered. Missing if the reply answers the post itself. */
  touser?: Speaker
  text: string
  stime: number
}

export interface NewPost {
  isanonymous: Identity
  user: Speaker
  title: string
  text: string
  /** Pictures, each with a smaller version. */
  thumbs: { src: string; thumbnal: string }[]
}

interface ForumFilter extends PagingArgs {
  sorts?: 1 | 2
}

/** A row in the format of the service, with nested records as JSON text. */
type Sent<Row> = {
  [Key in keyof Row]: Key extends 'user' | 'touser' | 'thumbs' ? string | undefined : Row[Key]
}

const NOBODY: Speaker = { nick: '', avatar: '', userid: 0 }

const readSpeaker = (sent?: string): Speaker => ({
  ...NOBODY,
  ...parseAttachments<Speaker>(sent),
})

export function readReply({ user, touser, ...sent }: Sent<ForumReply>): ForumReply {
  const answered = touser ? readSpeaker(touser) : undefined
  return {
    ...sent,
    user: readSpeaker(user),
    ...(answered?.userid && { touser: answered }),
  }
}

/**
 * Sent along with the replies to a post: avatars of users who like it, and the current number of replies. Further pages
 * may omit them.
 */
interface Thread {
  likes?: string[]
  comments?: number
}

export function updateThread(post: ForumPost, { likes, comments }: Thread) {
  post.users = likes ?? (post.likes ? post.users : [])
  post.comments = comments ?? post.comments
}

/** Number of replies below a post in the feed. */
const INLINE = 10

declare module '@/platform/storage' {
  interface Stored {
    _anonyState_: Identity
    anonyUidx: number
  }
}

/* Storage keys of the user's choice between persona and own name, and of the selected persona. */
const IDENTITY = '_anonyState_'
const PERSONA = 'anonyUidx'

/** The anonymous community. */
export const useAnonySrv = defineModule(
  'anonySrv',
  () => ({
    users: [] as Persona[],
    /** Applies to all posts and replies. Users are anonymous by default. */
    isanonymous: getStorage(IDENTITY) ?? (1 as Identity),
    /** Index of the selected persona. */
    uidx: 0,
    list: [] as ForumPost[],
    /** The latest posts, for the home tab. */
    newest: [] as ForumPost[],
    known: {} as RecordsById<ForumPost>,
  }),
  {
    know({ user, thumbs, ...sent }: Sent<ForumPost>) {
      const post: ForumPost = {
        ...sent,
        user: readSpeaker(user),
        thumbs: parseRows(thumbs),
        ...(!sent.comments && { ctime: timeStamp() }),
      }
      return updateRecord(this.known, post)
    },

    loadPosts(key: 'list' | 'newest', args: ForumFilter) {
      const shape = (row: ForumPost) => this.know(row as never)
      return this.loadRows(key, APIPATH.anonymous_dolist, args, { shape })
    },

    /** Loads the latest posts (`sorts` 1), or those with the most likes and replies (2). */
    doList(args: ForumFilter) {
      return this.loadPosts('list', args)
    },

    loadNewest(args: ForumFilter) {
      return this.loadPosts('newest', args)
    },

    /** Returns the position of a post in the feed. The service expects it in some requests. */
    placeOf({ id }: ForumPost): number {
      return this.list.findIndex((row) => row.id === id)
    },

    async doDetail(args: { id: number }): Promise<ForumPost | undefined> {
      const path = APIPATH.anonymous_detail
      const reply = await call<{ datas: Sent<ForumPost> }>(path, args, { latest: true })
      return reply?.datas?.id ? this.know(reply.datas) : undefined
    },

    /** Loads the first replies to a post, and the avatars of users who like it. */
    async loadComments(shown: ForumPost) {
      shown.ctime = timeStamp()
      const index = this.placeOf(shown)
      const args = { refid: shown.id, index, offset: 0, limit: INLINE, ismore: false }
      // If a reload fails, the posts and the loaded replies stay visible.
      const options = { handlesFailure: !!shown.replys || !shown.comments, latest: true }
      const path = APIPATH.reply_dolist
      const reply = await ask<{ list: Sent<ForumReply>[] } & Thread>(path, args, options)
      if (!succeeded(reply)) return void (shown.ctime = 0)
      const post = this.known[shown.id]
      if (!post) return
      post.replys = (reply.list ?? []).filter(Boolean).map(readReply)
      updateThread(post, reply)
    },

    doPublish: (post: NewPost) => write(APIPATH.anonymous_dopost, post),

    doDelete: (post: { id: number }) => write(APIPATH.anonymous_dodelete, post),

    /** Removes a post that was deleted, or that the user has hidden. */
    forget(id: number) {
      const others = (row: ForumPost) => row.id !== id
      this.list = this.list.filter(others)
      this.newest = this.newest.filter(others)
      delete this.known[id]
    },

    async doPostLike(post: ForumPost, user: Speaker) {
      const { id, userid: touserid, islike } = post
      const index = this.placeOf(post)
      const body = { index, id, touserid, isanonymous: this.isanonymous, user }
      const path = APIPATH.reply_dolike
      const reply = await submit<{ stats: Pick<ForumPost, 'likes' | 'islike'> }>(path, body, {
        from: islike,
      })
      if (!reply) return
      Object.assign(post, reply.stats)
      // Several users can have the same avatar, so only the service knows which one to add or remove.
      void this.loadComments(post)
    },

    /** Replies to a post, or to another reply. Returns whether the service has accepted it. */
    async doPostComment(
      post: ForumPost,
      said: { isanonymous: Identity; user: Speaker; touser?: Speaker; text: string },
    ): Promise<boolean> {
      const { user, text, touser: answered } = said
      // A reply to the user's own text under the same name doesn't name anybody.
      const isSelf = answered?.userid === user.userid && answered.nick === user.nick
      const touser = isSelf ? undefined : answered
      const touserid = isSelf ? 0 : (touser ?? post).userid
      const reply = await submit<{ id: number }>(APIPATH.reply_docomment, {
        ...said,
        touser: touser ?? NOBODY,
        touserid,
        refid: post.id,
        lineid: 0,
        pid: 0,
      })
      if (!reply) return false
      showOwnMessage(reply.id)
      const own = { id: reply.id, user, text, stime: timeStamp() }
      post.comments++
      post.replys = [{ ...own, ...(touser && { touser }) }, ...(post.replys ?? [])]
      return true
    },

    /** Changes the name and the picture of a persona. */
    doAnonymous: (persona: Persona) => write(APIPATH.anonymous_setuser, persona),

    /** Loads the personas of the signed-in user. */
    async loadAnonymous(): Promise<Persona[] | false> {
      if (!getToken()) return false
      const path = APIPATH.anonymous_rnduser
      const reply = await call<{ users?: Persona[] | null }>(path, {}, { handlesFailure: true })
      if (!reply) return false
      const users = reply.users ?? []
      const kept = Number(getStorage(PERSONA))
      this.initSet({ users, uidx: users[kept] ? kept : 0 })
      return users
    },

    setPersona(uidx: number) {
      setStorage(PERSONA, uidx)
      this.uidx = uidx
    },

    setIdentity(isanonymous: Identity) {
      setStorage(IDENTITY, isanonymous)
      this.isanonymous = isanonymous
    },
  },
)
