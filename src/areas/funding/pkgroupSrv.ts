import { APIPATH } from '@/libs/config'
import { call, showRefusal, write, writeLog } from '@/libs/core'
import { withDefaults } from '@/libs/withDefaults'
import { defineModule } from '@/state/defineModule'

const fail = '网络出现了波动,请重试'

interface Site {
  avatar: string
  nickname: string
}

/** A project of a group, as the group's stations see it. */
export interface GroupProject {
  id: number
  title: string
  ads: string
  site: Site
}

/** Common data of a group, taken from its leading project. */
export interface GroupActivity<Args = { isowner: boolean }> {
  id: number
  start: number
  expire: number
  /** Whether the user's station leads the group. */
  pkargs: Args
}

export interface Group {
  list: GroupProject[]
  activity: GroupActivity
}

/** Details that a project copies from the leading project when it joins the group. */
export interface GroupTerms {
  title: string
  desc: string
  ads: string
  attachs?: { thumbs?: string[] }
  start: number
  expire: number
}

/** The money that a project of a battle has raised, in yuan. */
export interface Standing {
  id: number
  donation: number
  site: Site
}

/** The money that projects had raised at certain times. */
export interface Curves {
  categories: string[]
  /** By project id. */
  series: Record<number, { nickname: string; data: number[] }>
}

/** Completes a project whose station is missing. */
const withSite = <Row extends { site: Site }>(row: Row): Row => ({ ...row, site: { ...row.site } })

/** Groups of team battles. Actions return the response and store nothing. */
export const usePkgroupSrv = defineModule('pkgroupSrv', () => ({}), {
  /** Finds the group with a code. Returns null if the code is free, and undefined if the request failed. */
  async doCheckGroup(args: { pkgroup: string }): Promise<GroupTerms | null | undefined> {
    const path = APIPATH.pkgroup_check
    const reply = await call<{ detail?: GroupTerms | null }>(path, args, {
      fail,
      handlesFailure: true,
    })
    // The service may send an empty record for a free code.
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
    const { activity } = reply
    try {
      const pkargs = JSON.parse(activity.pkargs || '{}')
      return { list: reply.list.map(withSite), activity: { ...activity, pkargs } }
    } catch (error) {
      writeLog(3, error)
      showRefusal(reply, fail)
      return undefined
    }
  },

  async loadStats(args: { pkgroup: string }): Promise<Standing[] | undefined> {
    const path = APIPATH.pkgroup_pkstats
    return (await call<{ list: Standing[] }>(path, args, { fail }))?.list.map(withSite)
  },

  async loadStatsDetail(args: { actids: string[] }): Promise<Curves | undefined> {
    const reply = await call<{ datas: Curves }>(APIPATH.pkgroup_pkdetail, args, { fail })
    return reply?.datas && withDefaults(reply.datas, { categories: [], series: {} })
  },

  /** Changes the end of all projects in the group. */
  doSetExpire(args: { id: number; start: string; expire: string }) {
    return write(APIPATH.pkgroup_setexpire, args, { fail })
  },

  doMyselfQuit(args: { id: number }) {
    return write(APIPATH.pkgroup_myselfquit, args, { fail })
  },

  /** Removes other projects from the group. */
  doForceQuit(args: { id: number; ids: number[] }) {
    return write(APIPATH.pkgroup_forcequit, args, { fail })
  },
})
