import { go2Chat } from '@/areas/user/chatService'
import { CHAT_SUBJECT } from '@/areas/user/talkSubjects'
import { currentPageNavigation } from '@/platform/pages'
import type { SkillOrder } from './skillRecord'
import { useSkillSrv } from './skillSrv'

/** Opens a chat with the other side of a task or of a purchased service. */
export async function talkAbout(job: SkillOrder, me?: number) {
  const { userid, opuserid, original, serviceid: id, title, ads, price } = job
  const other = userid === me ? opuserid : userid
  const { inFront } = currentPageNavigation()
  if (!original) return go2Chat(CHAT_SUBJECT.TASK, { ...job, userid: other, suserid: userid })
  // A deleted service has no record any more, but the two sides still have to talk about the paid order.
  const service = (await useSkillSrv().loadServiceBasic({ id })) ?? { id, title, ads, price }
  if (inFront()) go2Chat(CHAT_SUBJECT.SERVICE, { ...service, userid: other, suserid: opuserid })
}
