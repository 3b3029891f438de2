/*
 * Serves news articles with their comments and likes. Articles and comments live in one shared
 * record, which starts with sample content and is changed by the routes: reading an article raises
 * its counter, and posting or liking changes the comments. Comments store only user ids, and toRow
 * adds the profile when they are listed. Deleting an account removes the user's traces from the
 * same record.
 */
import type { NewsComment, NewsPost } from '@/areas/news/newsSrv'
import { area, number, page, refuse, typedText } from '../../core/area'
import { daysBack, seconds } from '../../core/clock'
import { art, db, publicProfile, nextId, onAccountDeletion, records } from '../../core/db'

/** News articles and their comments. */

interface Comment {
  id: number
  postid: number
  userid: number
  data: string
  addtime: number
  /**
   * A set of user ids allows one like per user, and its size is the number of likes.
   */
  likedBy: Set<number>
}

const TITLES = [
  [
    '订单去哪儿了？三步找回',
    'magnifying-glass-tilted-left',
    '登录的账号不对，是订单不见的第一原因。',
  ],
  ['安心应援升级：失联也能全额退', 'shield', '发起人失联满 90 天，由平台先行垫付。'],
  ['林夏生日季灯箱返图', 'sunflower', '六座城市，三十二块灯箱，一次看完。'],
  ['第一次发起项目，要准备什么', 'megaphone', '从实名到提现，一篇讲清。'],
  ['Kiv币怎么赚、怎么花', 'coin', '签到、任务、竞拍，一个都别落下。'],
  ['二手周边防坑指南', 'shopping-bags', '担保交易的钱，什么时候到卖家手里？'],
  ['公益屋上新：山区图书角', 'books', '以他之名，送一间阅览室。'],
  ['应援账单公开以后', 'ledger', '三位站长聊聊他们为什么愿意。'],
  ['开屏日怎么算赢', 'trophy', '超过 3000 人，并且是第一名。'],
  ['给新粉的十个词', 'open-book', '安利、返图、补款……别再问了。'],
  ['冬天的流浪猫口粮', 'cat-face', '上个月你们送出了 98000 克。'],
  ['本月更新', 'sparkles', '更快的首页，更稳的聊天。'],
] as const

const WORDS = [
  '有用！',
  '终于找到订单了',
  '求下一期',
  '蹲一个后续',
  '已转给站长',
  '原来一直点错了地方',
  '能讲讲怎么选快递吗',
  '收藏了，下次用得上',
  '新粉表示看懂了',
  '第三条救了我',
  '写得好清楚',
]

const kept = records(() => {
  // The articles come first because the sample comments need the id of posts[0]. The reads fall by
  // 977 per article, from 12680 to 1933 for the twelfth; a fourteenth title would start at -21.
  const posts = TITLES.map(([title, emoji, line], index) => ({
    id: nextId('news', 101),
    title,
    thumb: art(emoji, '1050x500'),
    summary: `<p>${line}</p>`,
    data:
      `<p>${line}</p><p>Zelvo 的每一个功能，都从你们的留言里来。这一篇把大家最常问的放在一起。</p>` +
      (index ? '' : '<p><a href="/pages/index/order">订单号查询</a></p>'),
    addtime: daysBack(index * 5 + 1, index + 1),
    reads: 12680 - index * 977,
  }))
  const users = db.users.map(({ id }) => id)
  return {
    posts,
    /** Newest first. */
    comments: Array.from({ length: 25 }, (_, index): Comment => ({
      id: nextId('newsComment', 501),
      postid: posts[0]!.id,
      userid: users[(index * 3) % users.length]!,
      data: WORDS[index % WORDS.length]!,
      addtime: seconds() - (index + 1) * 5400,
      likedBy: new Set(users.filter((_id, place) => (place + index) % 5 === 0)),
    })),
  }
})

const postOf = (id: unknown) =>
  kept.posts.find((row) => row.id === number(id)) ?? refuse('该文章不存在')
const commentsOn = (postid: number) => kept.comments.filter((row) => row.postid === postid)

/**
 * Without a signed-in user, me falls back to 0, so islike is 0 as long as no user has that id.
 */
function toRow({ id, userid, data, addtime, likedBy }: Comment, me = 0): NewsComment {
  const user = publicProfile(userid)
  return { id, user, data, addtime, likes: likedBy.size, islike: likedBy.has(me) ? 1 : 0 }
}

// Filtering first leaves only comments of other users, from which the likes are then withdrawn, so
// their counts drop as well.
onAccountDeletion(({ id }) => {
  kept.comments = kept.comments.filter(({ userid }) => userid !== id)
  for (const { likedBy } of kept.comments) likedBy.delete(id)
})

area({
  '/news/post/dolist': ({ body }) => ({
    list: page(kept.posts, body).map(({ id, title, thumb, summary, addtime }) => ({
      id,
      title,
      thumb,
      summary,
      addtime,
    })),
  }),

  '/news/post/detail': ({ body }): { data: NewsPost } => {
    const post = postOf(body.postid)
    // Counted before the fields are read, so the answer already includes this visit.
    post.reads++
    const { id, title, thumb, addtime, data, reads } = post
    const comments = commentsOn(id).length
    const sharetext = `小Kiv说：${title}`
    return { data: { id, title, thumb, addtime, data, reads, comments, sharetext } }
  },

  '/news/comment/dolist': ({ body, user }) => ({
    list: page(commentsOn(number(body.postid)), body).map((row) => toRow(row, user?.id)),
  }),

  '/news/comment/main': ({ me, body }) => {
    const { id: postid } = postOf(body.postid)
    const data = typedText(body.data)
    if (!data) refuse('请输入留言内容')
    const addtime = seconds()
    // Adding at the front keeps the newest comment first, since the list route pages through this
    // array without sorting it.
    kept.comments.unshift({
      id: nextId('newsComment', 501),
      postid,
      userid: me.id,
      data,
      addtime,
      likedBy: new Set(),
    })
  },

  '/news/comment/dolike': ({ me, body }) => {
    const comment = kept.comments.find(({ id }) => id === number(body.commentid))
    if (!comment) refuse('该留言不存在')
    const { likedBy } = comment
    // Toggles the like: delete returns true if the user was in the set, and only otherwise is the
    // user added.
    if (!likedBy.delete(me.id)) likedBy.add(me.id)
    return { stats: { likes: likedBy.size, isize: likedBy.has(me.id) ? 1 : 0 } }
  },
})
