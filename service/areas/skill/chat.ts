import { addChatItem } from '../chat/conversations'
import { amountOf, coverOf, findJob, findService } from './skill'

/** People talk about a task or a service before they agree. */

const TASK = 1
const SERVICE = 2

addChatItem(TASK, (id) => {
  const job = findJob(id)
  if (!job) return undefined
  const { idstr, title, ads, price, userid } = job
  return { id, idstr, title, ads, price, amount: amountOf(job), userid, suserid: userid }
})

addChatItem(SERVICE, (id) => {
  const found = findService((service) => service.id === id)
  if (!found) return undefined
  const { shop, service } = found
  const { userid } = shop
  const { idstr, title, price } = service
  return { id, idstr, title, price, ads: coverOf(service, shop), userid, suserid: userid }
})
