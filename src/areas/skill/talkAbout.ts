import { go2Chat } from '@/areas/user/chatService'
import { fromHere } from '@/platform/pages'
import type { SkillOrder } from './skillRecord'
import { useSkillSrv } from './skillSrv'

/** What a chat can be about. */
export const TASK_TALK = 1
export const SERVICE_TALK = 2

/** Talks with the other side of a task, or about the service that was bought. */
export async function talkAbout(job: SkillOrder, me?: number) {
  const { userid, opuserid, original, serviceid } = job
  const other = userid === me ? opuserid : userid
  const { inFront } = fromHere()
  if (!original) return go2Chat(TASK_TALK, { ...job, userid: other, suserid: userid })
  const service = await useSkillSrv().loadServiceBasic({ id: serviceid })
  if (service && inFront()) go2Chat(SERVICE_TALK, { ...service, userid: other, suserid: opuserid })
}
