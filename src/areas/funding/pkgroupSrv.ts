import { APIPATH } from '@/libs/config'
import { call, showRefusal, write, writeLog } from '@/libs/core'
import { defineModule } from '@/state/defineModule'

const fail = '网络出现了波动,请重试'

interface Site {
  avatar: string
  nickname: string
}

/** A project of a group, as its stations see it. */
export interface GroupProject {
  id: number
  title: string
  ads: string
  site: Site
}

/** What a group shares, told by the project that leads it. */
export interface GroupActivity<Args = { isowner: boolean }> {
  id: number
  start: number
  expire: number
  /** Whether the user's station leads. */
  pkargs: Args
}

export interface Group {
  list: GroupProject[]
  activity: GroupActivity
}

/** What a project that joins takes over from the one that leads. */
export interface GroupTerms {
  title: string
  desc: string
  ads: string
  attachs?: { thumbs?: string[] }
  start: number
  expire: number
}

/** How a project of a battle stands, in yuan. */
export interface Standing {
  id: number
  donation: number
  site: Site
}

/** What projects had raised at each time. */
export interface Curves {
  categories: string[]
  /** By the id of the project. */
  series: Record<number, { nickname: string; data: number[] }>
}

/** Groups of team battles. An action gives what came, and whoever asked keeps it. */
export const usePkgroupSrv = defineModule('pkgroupSrv', () => ({}), {
  /** Gives the group that has a code, null when the code is free, and nothing when nobody can tell. */
  async doCheckGroup(args: { pkgroup: string }): Promise<GroupTerms | null | undefined> {
    const path = APIPATH.pkgroup_check
    const reply = await call<{ detail?: GroupTerms | null }>(path, args, { fail })
    // For a free code the record may be empty.
    return reply && (reply.detail?.title ? reply.detail : null)
  },

  async loadActivitys(args: { id: number }): Promise<Group | undefined> {
    const path = APIPATH.pkgroup_activity
    const reply = await call<{ list: GroupProject[]; activity: GroupActivity<string> }>(
      path,
      args,
      {
        fail,
      },
    )
    if (!reply) return undefined
    const { list, activity } = reply
    try {
      return { list, activity: { ...activity, pkargs: JSON.parse(activity.pkargs) } }
    } catch (error) {
      writeLog(3, error)
      showRefusal(reply, fail)
      return undefined
    }
  },

  async loadStats(args: { pkgroup: string }): Promise<Standing[] | undefined> {
    const path = APIPATH.pkgroup_pkstats
    return (await call<{ list: Standing[] }>(path, args, { fail }))?.list
  },

  async loadStatsDetail(args: { actids: string[] }): Promise<Curves | undefined> {
    return (await call<{ datas: Curves }>(APIPATH.pkgroup_pkdetail, args, { fail }))?.datas
  },

  /** Moves the end of the whole group. */
  doSetExpire(args: { id: number; start: string; expire: string }) {
    return write(APIPATH.pkgroup_setexpire, args, { fail })
  },

  doMyselfQuit(args: { id: number }) {
    return write(APIPATH.pkgroup_myselfquit, args, { fail })
  },

  /** Takes other projects out of the group. */
  doForceQuit(args: { id: number; ids: number[] }) {
    return write(APIPATH.pkgroup_forcequit, args, { fail })
  },
})
