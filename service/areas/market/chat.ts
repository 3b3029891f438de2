import { NO_ITEM, CHAT_SUBJECT } from '@/areas/user/talkSubjects'
import { idOf, records } from '../../core/db'
import { addChatItem, saidBefore } from '../chat/conversations'
import { findGoods, isSeenBy, market } from './goods'

/** Conversations about goods. */

const [FAN, CHESTNUT, STATION] = [idOf('小满'), idOf('一只栗子'), idOf('林夏应援站')]

addChatItem(CHAT_SUBJECT.GOODS, (id, viewer) => {
  const goods = findGoods(id)
  if (!goods || !isSeenBy(goods, viewer)) return undefined
  const { idstr, title, ads, amount, userid } = goods
  return { id, idstr, title, ads, amount, userid, suserid: userid }
})

/** Questions about a bear, and the owner's answers. They repeat to fill a long conversation. */
const talk = [
  ['小熊还在吗？', '在的，吊牌都没剪'],
  ['能便宜一点吗', '包邮吧，不讲价啦'],
  ['好的，我想想', '不急，给你留到周末'],
  ['可以看看背面吗？', '晚点拍给你'],
  ['会不会掉毛呀', '不会，我抱了一年'],
].flat()
const MESSAGES = 45

records(() => {
  const bear = market.goods.find(({ title }) => title === '演唱会限定小熊')!
  const say = (fromid: number, toid: number, orefid: number, words: string, minutesAgo: number) =>
    saidBefore({ fromid, toid, orefid, oreftype: CHAT_SUBJECT.GOODS }, words, minutesAgo)
  say(STATION, FAN, NO_ITEM, '你好，欢迎加入林夏应援站的后援群', 3000)
  say(FAN, STATION, NO_ITEM, '谢谢！', 2990)
  for (let index = 0; index < MESSAGES; index++) {
    const [from, to] = index % 2 ? [CHESTNUT, FAN] : [FAN, CHESTNUT]
    say(from, to, bear.id, talk[index % talk.length]!, 2000 - index * 4)
  }
  return {}
})
