import { APIPATH } from '@/libs/config'
import { call, submit, write } from '@/libs/core'
import { defineModule, type PagingArgs } from '@/state/defineModule'

export interface NewsRow {
  id: number
  title: string
  thumb: string
  /** Summary as HTML. */
  summary: string
  addtime: number
}

export interface NewsPost {
  id: number
  title: string
  thumb: string
  addtime: number
  /** Article as HTML. */
  data: string
  reads: number
  comments: number
  sharetext: string
}

export interface NewsComment {
  id: number
  user: { userid: number; nick: string; avatar: string }
  data: string
  likes: number
  islike: number
  addtime: number
}

interface Likes {
  likes: number
  /** 1 if the user likes the comment. */
  isize: number
}

/** Message for a missing response, or for a refusal without a reason. */
const fail = '网络抖动了一下,请重试哟...'

/** News from the makers of the app, with the users' comments. */
export const useNewsSrv = defineModule(
  'newsSrv',
  () => ({ lists: [] as NewsRow[], comments: [] as NewsComment[] }),
  {
    loadPost(args: PagingArgs = {}) {
      return this.loadRows('lists', APIPATH.news_list, { limit: 10, ...args }, { fail })
    },

    async loadDetail(args: { postid: number }): Promise<NewsPost | undefined> {
      const post = (await call<{ data: NewsPost }>(APIPATH.news_detail, args, { fail }))?.data
      return post?.id ? post : undefined
    },

    loadComments(args: PagingArgs & { postid: number }) {
      return this.loadRows('comments', APIPATH.news_comments, args)
    },

    /** `pid` is the id of the comment that this one replies to, or 0. */
    pubComments: (body: { data: string; title: string; pid: number; postid: number }) =>
      write(APIPATH.news_docomment, body, { fail }),

    /**
     * Likes or unlikes a comment. Finds it by id, because its position in the list may have changed before the
     * response.
     */
    async commentLike({ id, islike }: NewsComment, postid: number) {
      const index = this.comments.findIndex((row) => row.id === id)
      const body = { index, postid, commentid: id }
      const options = { fail, from: islike }
      const reply = await submit<{ stats: Likes }>(APIPATH.news_commentlike, body, options)
      if (!reply) return
      const { likes, isize } = reply.stats
      this.comments = this.comments.map((row) =>
        row.id === id ? { ...row, likes, islike: isize === 1 ? 1 : 0 } : row,
      )
    },
  },
  { shared: ['lists'] },
)
