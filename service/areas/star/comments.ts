/*
 * Keeps the comments on pictures in one list, seeded with samples, and serves, adds and deletes
 * them. Threads are one level deep in the response: a reply points to its thread through lineid
 * and to its addressee through touserid. Rows are stored bare, and likes, profiles and reply
 * counts are joined on when a request is answered. New comments go to the end of the list, and the
 * reading code relies on that order.
 */
import type { CommentUser } from '@/areas/star/commentSrv'
import { POSTED } from '@/areas/star/posted'
import { area, number, page, refuse, typedText } from '../../core/area'
import { seconds } from '../../core/clock'
import { publicProfile, idOf, nextId, onAccountDeletion, records } from '../../core/db'
import { likesOf } from './likes'
import { pictureOf } from './pictures'

/** Comments on the pictures of a community. */

interface Comment {
  id: number
  /** Id of the picture. */
  refid: number
  userid: number
  /** First comment of the thread, or 0 for a comment on the picture itself. */
  lineid: number
  /** The user who is replied to, or 0. */
  touserid: number
  text: string
  /**
   * In seconds, like the clock that stamps new comments.
   */
  stime: number
}

const LINES = [
  '好好看！',
  '这张可以当壁纸',
  '同场！',
  '存了',
  '光线太温柔了',
  '求原图',
  '今天份的快乐',
  '已经换成头像',
  '调色绝了',
  '那天我哭湿了两包纸巾',
  '谢谢分享！',
  '连我妈都说好看',
  '下次一起去呀',
  '排了三小时，值得',
  '又想起那天晚上的风',
  '拍得比官方还好',
  '原来你也在！',
  '周五还有一场',
  '看了好几遍，还是看不腻',
  '请继续发',
  '好想再听一次',
  '这个角度第一次见',
  '太会拍了吧',
  '等你的下一组',
  '记得加水印呀',
  '我就在隔壁区',
  '她一定会看到的',
  '可以转给我们站吗',
  '手机里又多一张',
  '一整天的好心情',
  '看哭了',
] as const
/** Some sample pictures have a thread: a question with replies. */
const QUESTION = '坐标哪里呀？'
/**
 * Used in this order as the replies to the sample question.
 */
const ANSWERS = ['虹口', '带上我', '我也在', '几排呀', '羡慕']
/**
 * The question takes index 0 and the five answers take 1 to 5, so with six fans the index doesn't
 * wrap round to the asker. A sixth answer would.
 */
const FANS = ['一只栗子', '阿柚', '林夏应援站', '北北', '青提', '阿海'].map(idOf)

/**
 * Texts, authors and times are computed from the picture's id and the comment's index, so they
 * vary without randomness. For picture 6001 and index 1, (66011 + 5) % 31 picks LINES[17], and the
 * time is 2 * 660 + 9 = 1329 seconds after the picture's.
 */
function sampleComments(): Comment[] {
  const say = (refid: number, index: number, more: Partial<Comment> = {}): Comment => ({
    id: nextId('pictureComment', 8001),
    refid,
    userid: FANS[index % FANS.length]!,
    lineid: 0,
    touserid: 0,
    text: LINES[(refid * 11 + index * 5) % LINES.length]!,
    stime: pictureOf(refid).stime + (index + 1) * 660 + (refid % 60) * 9,
    ...more,
  })
  return Array.from({ length: 57 }, (_, picture) => 6001 + picture).flatMap((refid, picture) => {
    // Gives 0 to 6 comments: four for the first picture, none for the second, three for the third.
    const lines = Array.from({ length: (picture * 3 + 4) % 7 }, (_, index) => say(refid, index))
    const [first] = lines
    // Every sixth picture gets a thread, provided it has a comment to turn into the question.
    // Picture 36 has none, as (36 * 3 + 4) % 7 is 0, and is left without one.
    const isAsked = first && picture % 6 === 0
    if (isAsked) first.text = QUESTION
    return [
      ...lines,
      ...(isAsked ? ANSWERS : []).map((words, index) =>
        say(refid, index + 1, { lineid: first!.id, touserid: first!.userid, text: words }),
      ),
    ]
  })
}

const kept = records(() => ({
  /** Oldest first. */
  list: sampleComments(),
}))

export const commentsOn = (refid: number) => kept.list.filter((row) => row.refid === refid)
const threadOf = (id: number) => kept.list.filter(({ lineid }) => lineid === id)

/** Latest comments, which scroll across a picture's card. */
export const latestOn = (refid: number) =>
  commentsOn(refid)
    .filter(({ lineid }) => !lineid)
    .slice(-10)
    .reverse()

/** The app expects user profiles as JSON text. */
const userText = (userid: number) => JSON.stringify(publicProfile(userid) satisfies CommentUser)

/**
 * The spread adds no touser field when touserid is 0. The comments field counts replies in the
 * thread, not comments on the picture.
 */
export const toRow = (comment: Comment, userid?: number) => ({
  ...comment,
  ...likesOf(POSTED.COMMENT, comment.id, userid),
  user: userText(comment.userid),
  ...(comment.touserid && { touser: userText(comment.touserid) }),
  comments: threadOf(comment.id).length,
})

/**
 * Shows the three oldest replies as a preview, while the comments count from toRow still covers
 * the whole thread.
 */
const withReplies = (comment: Comment, userid?: number) => ({
  ...toRow(comment, userid),
  childrens: threadOf(comment.id)
    .slice(0, 3)
    .map((reply) => toRow(reply, userid)),
})

/**
 * Searches within the given picture, so the id of a comment on another picture is refused.
 */
const known = (id: unknown, refid: unknown): Comment =>
  commentsOn(pictureOf(refid).id).find((row) => row.id === number(id)) ??
  refuse('该评论不存在或已删除')

onAccountDeletion(({ id }) => {
  // The ids are collected before anything is removed, because other users' replies in a deleted
  // user's threads have to go as well. Replies to that user in surviving threads stay, but lose
  // their addressee.
  const gone = new Set(kept.list.filter(({ userid }) => userid === id).map((row) => row.id))
  kept.list = kept.list.filter((row) => !gone.has(row.id) && !gone.has(row.lineid))
  for (const row of kept.list) if (row.touserid === id) row.touserid = 0
})

area({
  /** Comments on a picture are sorted newest first, the replies in a thread oldest first. */
  '/starv2/comments/dolist': ({ body, user }) => {
    const said = commentsOn(pictureOf(body.refid).id)
    const lineid = number(body.lineid)
    // With lineid 0 this selects the comments on the picture itself. The filter returns a new
    // array, so reversing it below doesn't disturb the stored order.
    const rows = said.filter((row) => row.lineid === lineid)
    const list = lineid
      ? page(rows, body).map((row) => toRow(row, user?.id))
      : page(rows.reverse(), body).map((row) => withReplies(row, user?.id))
    // The total includes replies, so it can exceed the number of rows across all pages.
    return { list, comments: said.length }
  },

  '/starv2/comments/detail': ({ body, user }) => ({
    datas: toRow(known(body.lineid, body.refid), user?.id),
  }),

  /** The author comes from the session, the addressee from the comment that is replied to. */
  '/starv2/comments/docomment': ({ me, body }) => {
    const { id: refid, userid: author } = pictureOf(body.refid)
    const words = typedText(body.text)
    if (!words) refuse('请输入评论内容')
    const line = number(body.lineid) ? known(body.lineid, refid) : undefined
    // The addressee is the author of the comment in pid, else of the thread's comment, else of the
    // picture. Both ids must belong to this picture.
    const answered = number(body.pid) ? known(body.pid, refid) : line
    const comment: Comment = {
      id: nextId('pictureComment', 8001),
      refid,
      userid: me.id,
      text: words,
      stime: seconds(),
      lineid: line?.id ?? 0,
      touserid: answered?.userid ?? author,
    }
    kept.list.push(comment)
    return { id: comment.id }
  },

  '/starv2/comments/dodelete': ({ me, body }) => {
    const id = number(body.id)
    const comment = kept.list.find((row) => row.id === id) ?? refuse('该评论不存在或已删除')
    if (comment.userid !== me.id) refuse('只能删除自己的评论')
    // Deleting the first comment of a thread also removes the replies that other users wrote in
    // it.
    kept.list = kept.list.filter((row) => row.id !== id && row.lineid !== id)
  },
})
