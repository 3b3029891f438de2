import { go2Chat } from '@/areas/user/chatService'
import { TALK } from '@/areas/user/talkSubjects'
import { fromHere } from '@/platform/pages'
import type { SkillOrder } from './skillRecord'
import { useSkillSrv } from './skillSrv'

/** Opens a chat with the other side of a task or of a purchased service. */
export async function talkAbout(job: SkillOrder, me?: number) {
  const { userid, opuserid, original, serviceid } = job
  const other = userid === me ? opuserid : userid
  const { inFront } = fromHere()
  if (!original) return go2Chat(TALK.TASK, { ...job, userid: other, suserid: userid })
  const service = await useSkillSrv().loadServiceBasic({ id: serviceid })
  if (service && inFront()) go2Chat(TALK.SERVICE, { ...service, userid: other, suserid: opuserid })
}
