import { computed, reactive } from 'vue'
import { showOwnMessage } from '@/components/talk/ownMessage'
import { remainingDraft } from '@/components/talk/remainingDraft'
import { useBusy } from '@/components/useBusy'
import { APIPATH } from '@/libs/config'
import { loadQuietly, isLogin, showToast } from '@/libs/core'
import { now } from '@/platform/clock'
import { Rows, type PagingArgs } from '@/state/loads'
import { useUserSrv } from '@/state/userSrv'
import {
  readComment,
  useCommentSrv,
  type CommentPlace,
  type CommentUser,
  type PictureComment,
} from './commentSrv'
import { useMediav2Srv } from './mediav2Srv'

/** The comments about a picture, or the answers in one thread. */
export function useCommentRows() {
  const shelf = reactive({ rows: [] as PictureComment[] })
  const rows = new Rows(shelf as { rows: PictureComment[] })
  const mediav2Srv = useMediav2Srv()
  const load = (args: CommentPlace & PagingArgs) =>
    rows.load(APIPATH.starv2_commentlist, args, {
      shape: readComment,
      // Others may have written since the picture was loaded.
      also({ comments }: { comments?: number }) {
        if (comments !== undefined) mediav2Srv.counted(args.refid, comments)
      },
    })
  return Object.assign(rows.list(load), {
    remove(id: number) {
      shelf.rows = shelf.rows.filter((row) => row.id !== id)
    },
  })
}

/** A picture or a comment: whoever answers it names its author. */
type Authored = Pick<PictureComment, 'userid'> & { user?: Partial<CommentUser> }

/** What somebody writes about a picture, or in the thread of a comment about it. */
export function useComment(place: Omit<CommentPlace, 'reftype'>) {
  const commentSrv = useCommentSrv()
  const userSrv = useUserSrv()
  const { busy, run } = useBusy()
  const draft = commentSrv.draftOf(place)

  /** Words may be gone before their answer comes: from then on the draft answers nobody who isn't there. */
  async function forgetDeleted() {
    for (const key of ['reply', 'line'] as const) {
      const lineid = draft[key]?.id
      if (!lineid) continue
      const { refusal } = await loadQuietly(() =>
        commentSrv.doDetail({ ...place, reftype: 1 as const, lineid }),
      )
      if (refusal) draft[key] = undefined
    }
  }

  /**
   * Sends the comment. It answers the row that the draft names, or else `head`: the picture, or the first comment
   * of the thread. Returns the new row once the service has accepted it.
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
      const id = await commentSrv.doPublish({
        ...place,
        reftype: 1 as const,
        lineid,
        pid: answered?.id ?? 0,
        text,
        user,
        touser,
      })
      if (!id) return void (await forgetDeleted())
      showOwnMessage(id)
      draft.text = remainingDraft(draft.text, typed)
      // Who has turned to somebody else meanwhile goes on with them.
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

  /** Who is answered, but for the comment that began the thread. */
  const to = computed(() => (draft.reply ?? draft.line)?.user.nick)
  const release = () => void Object.assign(draft, { line: undefined, reply: undefined })

  return { draft, to, release, busy, send }
}
