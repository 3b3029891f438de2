import { CHAT_SUBJECT } from '@/areas/user/talkSubjects'
import { records } from '../../core/db'
import { addChatItem, saidBefore } from '../chat/conversations'
import { amountOf, coverOf, findJob, findService, isJobSeenBy, isShopSeenBy, skill } from './skill'

/** Chats about a task or a service, before or after it is agreed. */

addChatItem(CHAT_SUBJECT.TASK, (id, viewer) => {
  const job = findJob(id)
  if (!job || !isJobSeenBy(job, viewer)) return undefined
  const { idstr, title, ads, price, userid } = job
  return { id, idstr, title, ads, price, amount: amountOf(job), userid, suserid: userid }
})

addChatItem(CHAT_SUBJECT.SERVICE, (id, viewer) => {
  const found = findService((service) => service.id === id)
  if (!found || !isShopSeenBy(found.shop, viewer)) return undefined
  const { shop, service } = found
  const { userid } = shop
  const { idstr, title, price } = service
  return { id, idstr, title, price, ads: coverOf(service, shop), userid, suserid: userid }
})

records(() => {
  const { id: orefid, userid, opuserid } = skill.jobs.find(({ title }) => title === '接机视频剪辑')!
  const about = { oreftype: CHAT_SUBJECT.TASK, orefid }
  const asked = { ...about, fromid: opuserid, toid: userid }
  const answered = { ...about, fromid: userid, toid: opuserid }
  saidBefore(asked, '片尾要不要放大家的名字？', 1500)
  saidBefore(answered, '要的，名单晚点发你', 1480)
  return {}
})
