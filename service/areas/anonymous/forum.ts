/*
 * Keeps the forum's posts and replies and serves the requests to list, write, delete and like
 * them. Authors are stored as a `Speaker`, with the real user id, and go through `seenAs` before
 * they leave the service, so that a persona appears to others under a mask. `speakerOf` does the
 * reverse for incoming requests. Both lists live in `forum`: posts are stored with the newest
 * first, and replies with the newest last. New sample data and new handlers have to keep that
 * order.
 */
import { POSTED } from '@/areas/star/posted'
import { area, number, page, refuse, rowsOf, text, typedText, type Body } from '../../core/area'
import { hoursBack, seconds } from '../../core/clock'
import { art, db, idOf, nextId, onAccountDeletion, records } from '../../core/db'
import { unchangeable, onCorrectedForm } from '../../core/once'
import { copyOf } from '../../core/pictureCopy'
import { countDailyTask } from '../daily/dailyTasks'
import { hiddenBy } from '../star/filters'
import { personasOf, seenAs, speakerOf, type Speaker } from './personas'

/** A forum in which users write under their own name or under a persona. They choose for each post. */

interface Post {
  id: number
  /**
   * Contains the real user id even for a persona, so it must not be returned as it is.
   */
  by: Speaker
  title: string
  text: string
  thumbs: { src: string }[]
  addtime: number
  /** The newest first. */
  likes: Speaker[]
}

interface Reply {
  id: number
  refid: number
  by: Speaker
  /** The author of the message that this one answers. Undefined for replies to the post itself. */
  to?: Speaker
  text: string
  stime: number
}

const TOPICS = [
  ['今晚的返场', '最后一首的时候全场都在哭，有没有人录到完整的？'],
  ['第一次一个人去看演唱会', '票是凌晨抢的，旁边的姐姐分了我半包纸巾。'],
  ['大家的小卡都怎么收纳', '求推荐不伤卡的卡册，最好能放一百张以上。'],
  [
    '灯箱地图更新到哪里了',
    '周末想去打卡，有人一起吗？从人民广场出发，大概走两个小时，中间可以喝杯奶茶，路线我已经画好了，需要的话可以私信我要图，欢迎新朋友。',
  ],
  ['爸妈发现我追星了', '结果我妈问我下一场还有没有票。'],
  ['求一张高清壁纸', '侧脸那张，拜托拜托。'],
  ['异地追星的交通攻略', '夜车转早班地铁，刚好赶上物料领取，一共花了八十六。'],
  ['同担处成了室友', '第一次合租，墙上贴谁的海报都不用商量。'],
  ['有人和我一样不敢去签售吗', '怕一开口就忘词，写在手心里会不会很傻？'],
  ['灯牌寄丢了怎么办', '后天就要用，有没有同城的可以借一块？'],
  ['新专辑你们单曲循环哪一首', '我是第四首，副歌前面那个呼吸声。'],
  ['把零花钱记成账以后', '才发现一半都花在了运费上，下次一定要拼单。'],
  ['今天在地铁里听见她的歌', '旁边的叔叔跟着哼，差点和他握手。'],
] as const
const WORDS = [
  '同场！',
  '加一',
  '我也想知道',
  '蹲后续',
  '抱抱',
  '已私信',
  '笑出声了',
  '你不是一个人',
  '等周末来说',
  '我朋友也是这样',
  '好羡慕',
  '谢谢楼主，刚好需要',
  '这题我会，晚点写给你',
] as const
const FANS = ['小满', '一只栗子', '阿柚', '林夏应援站', '北北', '青提', '阿海'].map(idOf)
const PICTURES =
  'sunflower microphone ticket balloon sparkles bouquet camera metro rose guitar fireworks'.split(
    ' ',
  )

function sampleForum(): { posts: Post[]; replies: Reply[] } {
  // Turns 3, 7, 11 and so on speak under the user's own name, the others under a persona. Turn 5,
  // for example, is the sixth fan with their first persona.
  const speaker = (turn: number): Speaker => {
    const userid = FANS[turn % FANS.length]!
    return { userid, persona: turn % 4 === 3 ? 0 : personasOf({ id: userid })[turn % 5]!.id }
  }
  // Index 0 is the newest post, 2 hours back, followed by 7 and 12 hours. This matches the order
  // in which `dopost` adds posts. The number of pictures runs through 1, 9, 0 and 3, to cover the
  // different layouts.
  const posts = Array.from({ length: 45 }, (_, index): Post => {
    const [title, words] = TOPICS[index % TOPICS.length]!
    return {
      id: nextId('forumPost', 3001),
      by: speaker(index),
      title,
      text: words,
      thumbs: Array.from({ length: [1, 9, 0, 3][index % 4]! }, (_none, place) => ({
        src: art(PICTURES[(index + place) % PICTURES.length]!, '800x800', index + place),
      })),
      addtime: hoursBack(index * 5 + 2, index),
      likes: FANS.slice(0, (index * 3) % 6).map((userid) => ({ userid, persona: 0 })),
    }
  })
  // The third post gets 25 replies, enough for a long thread. The others get 0, 2 or 4. Within a
  // thread the times rise by a minute, so the newest reply comes last, as `repliesTo` expects.
  const replies = posts.flatMap(({ id, by, addtime }, index) =>
    Array.from({ length: index === 2 ? 25 : (index * 2) % 6 }, (_, place): Reply => ({
      id: nextId('forumReply', 5001),
      refid: id,
      by: speaker(index + place + 1),
      ...(place % 3 === 2 && { to: by }),
      text: WORDS[(index + place) % WORDS.length]!,
      stime: addtime + (place + 1) * 60,
    })),
  )
  return { posts, replies }
}

const forum = records(sampleForum)

const postOf = (id: unknown) =>
  forum.posts.find((row) => row.id === number(id)) ?? refuse('该帖子不存在或已删除')
/** Returns the replies to a post, the newest first. */
const repliesTo = (id: number) => forum.replies.filter(({ refid }) => refid === id).reverse()

/**
 * `me` is the viewer's id, and 0 stands for a visitor who isn't signed in. `user` and `thumbs` are
 * returned as JSON strings, which the reader has to parse. `islike` compares user ids only, so a
 * like given under a persona still shows as the user's own.
 */
function toRow(post: Post, me = 0) {
  const { id, by, title, text, thumbs, addtime, likes } = post
  const user = seenAs(by, me)
  return {
    id,
    userid: user.userid,
    user: JSON.stringify(user),
    title,
    text,
    addtime,
    thumbs: JSON.stringify(thumbs),
    likes: likes.length,
    islike: likes.some(({ userid }) => userid === me) ? 1 : 0,
    comments: repliesTo(id).length,
  }
}

/**
 * A post with 3 likes and 2 replies has a heat of 5.
 */
const heat = ({ id, likes }: Post) => likes.length + repliesTo(id).length

// No `Speaker` of the deleted user may remain, because `seenAs` expects to find the user and would
// throw. Posts go first, as the set of remaining ids decides which threads lose their replies.
// Replies of others to the deleted user stay, but no longer name a recipient.
onAccountDeletion(({ id }) => {
  forum.posts = forum.posts.filter(({ by }) => by.userid !== id)
  const ids = new Set(forum.posts.map((post) => post.id))
  forum.replies = forum.replies.filter(({ by, refid }) => by.userid !== id && ids.has(refid))
  for (const reply of forum.replies) if (reply.to?.userid === id) reply.to = undefined
  for (const post of forum.posts) post.likes = post.likes.filter(({ userid }) => userid !== id)
})

/** The forms have no limit. This one only protects the memory of the service. */
const MOST_WORDS = 100_000

onCorrectedForm({ '/starv2/anonymous/dopost': unchangeable })

area({
  '/starv2/anonymous/dolist': ({ body, user }) => {
    const isHidden = hiddenBy(user?.id, POSTED.FORUM)
    const seen = forum.posts.filter(({ id }) => !isHidden(id))
    // `toSorted` returns a copy, so the stored order stays newest first. Posts with equal heat
    // also keep that order, because the sort is stable.
    const sorted =
      number(body.sorts) === 2 ? seen.toSorted((one, other) => heat(other) - heat(one)) : seen
    return { list: page(sorted, body).map((post) => toRow(post, user?.id)) }
  },

  '/starv2/anonymous/detail': ({ body, user }) => ({ datas: toRow(postOf(body.id), user?.id) }),

  '/starv2/anonymous/dopost': async ({ me, body }) => {
    const title = typedText(body.title, 50, '标题')
    const words = typedText(body.text, MOST_WORDS)
    // Blanks don't count: "a b" has only two characters and is refused.
    if (title.replace(/\s/g, '').length < 3) refuse('标题需要3个字符以上')
    if (words.replace(/\s/g, '').length < 3) refuse('内容需要在3个字符以上')
    // Comes before the pictures, so that a wrong persona is refused without copying any.
    const by = speakerOf(me, body)
    // Pictures after the ninth are ignored. If one file is unknown, the whole post is refused, and
    // nothing has been stored by then.
    const thumbs = await Promise.all(
      rowsOf(body.thumbs)
        .slice(0, 9)
        .map(async ({ src }) => {
          const file = db.files.get(text(src)) ?? refuse('请重新上传图片')
          return { src: await copyOf(file.bytes, 1080) }
        }),
    )
    // Nothing is awaited from here on, so posts are added in the order in which they get their
    // ids, even if two requests copy pictures at the same time.
    const id = nextId('forumPost', 3001)
    forum.posts.unshift({
      id,
      by,
      title,
      text: words,
      thumbs,
      addtime: seconds(),
      likes: [],
    })
    countDailyTask(me.id, 'post')
  },

  '/starv2/anonymous/dodelete': ({ me, body }) => {
    const post = postOf(body.id)
    // Compares the user, not the persona, so authors can also delete what they wrote anonymously.
    if (post.by.userid !== me.id) refuse('只能删除自己的帖子')
    forum.posts = forum.posts.filter((row) => row !== post)
    forum.replies = forum.replies.filter(({ refid }) => refid !== post.id)
  },

  '/starv2/reply/dolist': ({ body, user }) => {
    const post = postOf(body.refid)
    const replies = repliesTo(post.id)
    const list = page(replies, body).map(({ id, by, to, text, stime }) => ({
      id,
      text,
      stime,
      user: JSON.stringify(seenAs(by, user?.id)),
      touser: to ? JSON.stringify(seenAs(to, user?.id)) : '',
    }))
    // Only the pictures of the nine latest likes are returned, without names or ids.
    const likes = post.likes.slice(0, 9).map((by) => seenAs(by).avatar)
    return { list, likes, comments: replies.length }
  },

  '/starv2/reply/docomment': ({ me, body }) => {
    const { id: refid } = postOf(body.refid)
    const words = typedText(body.text, MOST_WORDS)
    if (!words) refuse('请输入要回复的内容')
    const by = speakerOf(me, body)
    // Both values are as the user saw them in the thread: `userid` may be a mask, and `nick` may
    // be out of date.
    const { userid, nick } = (body.touser ?? {}) as Body
    // The recipient must have written in this thread, and is found by the number that the user sees there. Accepting
    // any user id would reveal whether a guess about a persona is right.
    const speakers = [...repliesTo(refid).map((reply) => reply.by), postOf(refid).by].filter(
      (speaker) => seenAs(speaker, me.id).userid === number(userid),
    )
    // The author may have changed the persona's name in the meantime.
    const to = speakers.find((speaker) => seenAs(speaker).nick === nick) ?? speakers[0]
    // The persona counts too. A user who answers their own persona under their real name is
    // treated as a different speaker.
    const isSelf = to?.userid === by.userid && to.persona === by.persona
    const id = nextId('forumReply', 5001)
    forum.replies.push({
      id,
      refid,
      by,
      text: words,
      stime: seconds(),
      ...(to && !isSelf && { to }),
    })
    return { id }
  },

  '/starv2/reply/dolike': ({ me, body }) => {
    const post = postOf(body.id)
    const others = post.likes.filter(({ userid }) => userid !== me.id)
    // Liking twice takes the like back. With 3 likes from others, the first call finds nothing to
    // remove and makes it 4. The second removes the user's own and returns to 3. A speaker is only
    // needed when a like is added.
    const isNew = others.length === post.likes.length
    post.likes = isNew ? [speakerOf(me, body), ...others] : others
    return { stats: { islike: isNew ? 1 : 0, likes: post.likes.length } }
  },
})
