import type { WaitingWithdrawal } from '@/areas/funding/consoleRecord'
import { area, page } from '../../core/area'
import { projectsOf } from '../funding/projects'
import { SUPERVISED, withdrawalsOf } from '../user/withdrawals'
import { demandStation } from './stations'

/** With safe withdrawal on, the supervisors of a station decide about the money that leaves its projects. */

area({
  // Asked by every administrator; who has nothing to decide has nothing waiting.
  '/idols/deposit/waitchecklist': ({ me, body }) => {
    const waiting = projectsOf(demandStation(me.id).id).flatMap(({ id, title, ads }) =>
      withdrawalsOf('project', id)
        .filter(
          ({ status, supervisors }) =>
            status === SUPERVISED && supervisors.some((row) => row.userid === me.id && !row.status),
        )
        .map(({ id: depositid, amount, remark: dremark }): WaitingWithdrawal => ({
          ...{ depositid, title, ads, amount, dremark },
        })),
    )
    return { items: page(waiting, body) }
  },
})
