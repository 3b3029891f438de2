/*
 * Keeps the questions asked about goods, together with their replies, and serves them through two
 * market routes. Posting builds an entry that becomes either a new question at the head of the
 * list or a reply inside an existing question. Listing filters the same list by goods and adds the
 * profiles. In a stored reply, ruserid is the author and userid the person addressed.
 */
import type { Question, Reply } from '@/areas/market/marketRecord'
import { area, number, page, refuse, typedText } from '../../core/area'
import { hoursBack, seconds } from '../../core/clock'
import { publicProfile, idOf, nextId, records } from '../../core/db'
import { goodsOf } from './goods'

/** Public questions about goods, and the replies to them. */

/** Names and pictures are added on each request, because users change them or delete their account. */
type StoredReply = Omit<Reply, 'ruser' | 'user'>

interface StoredQuestion extends Omit<Question, 'ruser' | 'items'> {
  goodsid: number
  items: StoredReply[]
}

const FAN = idOf('小满')
const CHESTNUT = idOf('一只栗子')
const STATION = idOf('林夏应援站')

const entry = (ruserid: number, msg: string, stime = seconds()) => ({
  id: nextId('question'),
  ruserid,
  msg,
  stime,
})

const answer = (userid: number, said: ReturnType<typeof entry>): StoredReply => ({
  ...said,
  userid,
})

/**
 * Alternates the sides of a conversation: replies at even positions go from the seller to the
 * asker, odd ones the other way. They follow 900 seconds apart, so the first is dated stime + 900
 * and the second stime + 1800.
 */
function sample(goodsid: number, who: number, hoursAgo: number, msg: string, ...said: string[]) {
  const stime = hoursBack(hoursAgo, goodsid)
  const asked: StoredQuestion = { goodsid, ...entry(who, msg, stime), items: [] }
  const { userid } = goodsOf(goodsid)
  asked.items = said.map((words, index) =>
    index % 2
      ? answer(userid, entry(who, words, stime + (index + 1) * 900))
      : answer(who, entry(userid, words, stime + (index + 1) * 900)),
  )
  return asked
}

/** The newest question first. */
const questions = records(() => ({
  list: [
    sample(7012, FAN, 2, '请问可以当面交易吗？', '可以的，浦东这边都行', '太好了，周末联系你'),
    sample(7012, STATION, 5, '封套有压痕吗？'),
    sample(7010, FAN, 20, '有当天的视频吗？', '有的，拍到了掉下来的那一刻'),
    sample(7013, CHESTNUT, 6, '支持蓝牙场控吗？', '支持，APP 里选第二代'),
    sample(7001, FAN, 260, '吊牌还在吗？', '在的，一起寄给你'),
  ],
}))

/** Counts questions and replies. */
const countOf = (goodsid: number) =>
  questions.list
    .filter((asked) => asked.goodsid === goodsid)
    .reduce((sum, { items }) => sum + 1 + items.length, 0)

const toReply = ({ id, userid, ruserid, msg, stime }: StoredReply): Reply => ({
  id,
  userid,
  user: { nick: publicProfile(userid).nick },
  ruserid,
  ruser: publicProfile(ruserid),
  msg,
  stime,
})

const toQuestion = ({ id, ruserid, msg, stime, items }: StoredQuestion): Question => ({
  id,
  ruserid,
  ruser: publicProfile(ruserid),
  msg,
  stime,
  items: items.map(toReply),
})

area({
  '/market/iask/dolist': ({ body }) => {
    const goodsid = number(body.goodsid)
    const asked = questions.list.filter((row) => row.goodsid === goodsid)
    return { list: page(asked, body).map(toQuestion), istats: countOf(goodsid) }
  },

  '/market/iask': ({ me, body }) => {
    const goods = goodsOf(number(body.goodsid))
    const msg = typedText(body.msg)
    if (!msg) refuse('请输入留言内容')
    const said = entry(me.id, msg)
    if (!number(body.lineid)) {
      questions.list.unshift({ goodsid: goods.id, ...said, items: [] })
      return { id: said.id }
    }
    // The goods must match too, because the check below accepts the seller of the goods named in
    // the request, not of those the question is about.
    const asked = questions.list.find(
      ({ id, goodsid }) => id === number(body.lineid) && goodsid === goods.id,
    )
    if (!asked) refuse('该留言不存在')
    if (![goods.userid, asked.ruserid].includes(me.id)) refuse('只有卖家和提问者可以回复')
    // An unknown pid falls back to the question, so the reply then addresses the asker. Questions
    // and replies draw their ids from one counter, so a single search covers both.
    const answered = [asked, ...asked.items].find(({ id }) => id === number(body.pid)) ?? asked
    asked.items.push(answer(answered.ruserid, said))
    return { id: said.id }
  },
})
