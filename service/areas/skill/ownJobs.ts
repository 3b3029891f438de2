import type { SkillOrder } from '@/areas/skill/skillRecord'
import { dateStr } from '@/libs/core/dates'
import { addMoney } from '@/libs/core/money'
import { area, page, type Call } from '../../core/area'
import { publicProfile } from '../../core/db'
import { toHtml } from '../../core/webPage'
import type { Job } from './job'
import { countedPayments, paymentsFor, skill, toTask } from './skill'

/** Lists of the jobs that a user has posted, bought or executes. */

/** A job with the details for its owner and its executor. */
const toOrder = (job: Job): SkillOrder => ({
  ...toTask(job),
  original: job.original,
  nums: job.original ? paymentsFor(job)[0]?.items[0]?.nums : undefined,
  discount: addMoney(...countedPayments(job).map(({ discount }) => discount)),
  serviceid: job.serviceid,
  merchantid: job.merchantid,
  sdesc: toHtml(job.original ? job.sdesc : job.desc),
  sn: `${dateStr(job.stime, 'Ymd')}${job.id}`,
  addtime: job.stime,
  user: publicProfile(job.userid),
})

/** Newest first. */
const listOf =
  (isWanted: (job: Job, userid: number) => boolean) =>
  ({ me, body }: Call) => {
    const own = skill.jobs.filter((job) => isWanted(job, me.id))
    return {
      list: page(
        own.sort((one, other) => other.stime - one.stime),
        body,
      ).map(toOrder),
    }
  }

const paysFor = ({ userid }: Job, me: number) => userid === me
const doesIt = ({ opuserid }: Job, me: number) => opuserid === me

area({
  '/skill/mines/tasks': listOf((job, me) => paysFor(job, me) || doesIt(job, me)),
  '/skill/task/mines': listOf(paysFor),
  '/skill/service/mines': listOf(doesIt),
})
