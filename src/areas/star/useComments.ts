import { computed, toRef } from 'vue'
import { useRows } from '@/components/lists/useRows'
import { showOwnMessage } from '@/components/talk/ownMessage'
import { removeSent } from '@/components/talk/removeSent'
import { useBusy } from '@/components/useBusy'
import { APIPATH } from '@/libs/config'
import { isLogin, showToast } from '@/libs/core'
import { now } from '@/platform/clock'
import { useUserSrv } from '@/state/userSrv'
import {
  readComment,
  useCommentSrv,
  type CommentPlace,
  type CommentUser,
  type PictureComment,
} from './commentSrv'
import { useMediav2Srv } from './mediav2Srv'

/** Lists the comments about the picture `refid`, or the replies in one thread. */
export function useCommentRows(refid: number) {
  const mediav2Srv = useMediav2Srv()
  return useRows<PictureComment, CommentPlace>(APIPATH.starv2_commentlist, {
    shape: readComment,
    // Other users may have commented since the picture was loaded.
    onReply({ comments }: { comments?: number }) {
      if (comments !== undefined) mediav2Srv.counted(refid, comments)
    },
  })
}

/** A picture or a comment. A reply to it names its author. */
type Authored = Pick<PictureComment, 'userid'> & { user?: Partial<CommentUser> }

/** Handles the comment that the user is writing, about a picture or in the thread of another comment. */
export function useComment(place: Omit<CommentPlace, 'reftype'>) {
  const commentSrv = useCommentSrv()
  const userSrv = useUserSrv()
  const { busy, run } = useBusy()
  const draft = commentSrv.draftOf(place)

  /**
   * Sends the comment. It answers the comment that the draft names, or otherwise `head`: the picture, or the first
   * comment of the thread. Returns the new comment once the service has accepted it. Its id is 0 if the service doesn't
   * send one.
   */
  const send = (head: Authored): Promise<PictureComment | undefined> =>
    run(async () => {
      if (!isLogin()) return undefined
      const { text: typed, line, reply } = draft
      const text = typed.trim()
      if (!text) return void showToast('请输入评论内容')
      await userSrv.needUser()
      const { id: userid, nickname: nick = '', avatar = '' } = userSrv.mine
      if (!userid) return undefined
      const user: CommentUser = { userid, nick, avatar }
      const answered = reply ?? line
      const { userid: touserid, user: author } = answered ?? head
      const touser: CommentUser = { nick: '', avatar: '', ...author, userid: touserid }
      const lineid = line?.id ?? place.lineid
      const published = await commentSrv.doPublish({
        ...place,
        reftype: 1 as const,
        lineid,
        pid: answered?.id ?? 0,
        text,
        user,
        touser,
      })
      if (!published) return undefined
      const { id = 0 } = published
      showOwnMessage(id)
      removeSent(toRef(draft, 'text'), typed)
      // The user may have chosen another comment to answer while the request was running.
      if (!draft.text && draft.line === line && draft.reply === reply) {
        Object.assign(draft, { line: undefined, reply: undefined })
      }
      return {
        id,
        userid,
        user,
        touserid,
        touser,
        text,
        stime: Math.floor(now() / 1000),
        likes: 0,
        islike: 0,
        comments: 0,
        childrens: [],
      }
    })

  /** Nickname of the user who is answered. Undefined for a reply to `head`. */
  const to = computed(() => (draft.reply ?? draft.line)?.user.nick)
  const release = () => void Object.assign(draft, { line: undefined, reply: undefined })

  return { draft, to, release, busy, send }
}
