import { reactive, ref } from 'vue'
import { useBusy } from '@/components/useBusy'
import { APIPATH } from '@/libs/config'
import { isLogin, showToast } from '@/libs/core'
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

/** The comments about a picture, or the answers in one thread. */
export function useCommentRows() {
  const shelf = reactive({ rows: [] as PictureComment[] })
  const rows = new Rows(shelf as { rows: PictureComment[] })
  const load = (args: CommentPlace & PagingArgs) =>
    rows.load(APIPATH.starv2_commentlist, args, { shape: readComment })
  return Object.assign(rows.list(load), {
    remove(id: number) {
      shelf.rows = shelf.rows.filter((row) => row.id !== id)
    },
  })
}

interface Answer {
  /** The thread that it belongs to; 0 begins a new one. */
  lineid: number
  /** The row that is answered, if it isn't the thread itself. */
  answered?: PictureComment
}

/** What somebody writes about a picture. `send` gives it as it stands from now on, once the service has it. */
export function useComment(place: () => Pick<CommentPlace, 'starid' | 'refid'>) {
  const commentSrv = useCommentSrv()
  const userSrv = useUserSrv()
  const { busy, run } = useBusy()
  const text = ref('')

  const send = ({ lineid, answered }: Answer): Promise<PictureComment | undefined> =>
    run(async () => {
      if (!isLogin()) return undefined
      const words = text.value.trim()
      if (!words) return void showToast('请输入评论内容')
      const pid = answered?.id ?? 0
      const said = { ...place(), reftype: 1 as const, lineid, pid, text: words }
      const id = await commentSrv.doPublish(said)
      if (!id) return undefined
      text.value = ''
      const { id: userid = 0, nickname: nick = '', avatar = '' } = userSrv.mine
      const user: CommentUser = { userid, nick, avatar }
      return {
        ...{ id, userid, user, text: words, stime: Math.floor(now() / 1000) },
        ...{ likes: 0, islike: 0, comments: 0, childrens: [] },
        ...(answered && { touserid: answered.userid, touser: answered.user }),
      }
    })

  return { text, busy, send }
}
