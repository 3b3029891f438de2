import { ONLINE, PRIVATE } from '@/areas/funding/projectRecord'
import { area, number, page, refuse, text } from '../../core/area'
import { addSearch } from '../home/search'
import { findStar } from '../star/stars'
import { stationWith } from '../station/stations'
import {
  funding,
  isLauncher,
  joinsOf,
  ownProject,
  projectOf,
  rankingOf,
  soldOf,
  toCard,
  toProject,
  type StoredProject,
} from './projects'

/** Funding projects as everybody sees them. */

const starOf = ({ sid }: StoredProject) => findStar(stationWith(sid).starid)?.star ?? ''

/** What is online, by words of its title or the name of its star. */
function found(query: string): StoredProject[] {
  const words = query.trim().toLowerCase()
  return funding.projects.filter(
    (project) =>
      project.status === ONLINE &&
      `${project.title} ${starOf(project)}`.toLowerCase().includes(words),
  )
}

addSearch('idols', (query) => found(query).map(toCard))

area({
  '/idols/index': ({ body }) => {
    const userid = number(body.userid)
    const rows = found(text(body.query)).filter(
      ({ sid }) => !userid || stationWith(sid).userid === userid,
    )
    return { list: page(rows, body).map(toCard) }
  },

  '/idols/detail': (call) => {
    const { user, body } = call
    if (number(body.edit)) return { datas: toProject(ownProject(call.me, body.id, 'F004'), true) }
    const project = projectOf(body.id)
    if (!isLauncher(user?.id, project)) {
      if (project.status !== ONLINE) refuse('活动不存在')
      if (project.privacy && text(body.cryptcode) !== project.cryptcode) {
        refuse('请输入正确的验证码', PRIVATE)
      }
    }
    return { datas: toProject(project) }
  },

  /** The newest first. */
  '/idols/join': ({ body }) => {
    const rows = page(joinsOf(projectOf(body.id)).toReversed(), body)
    return {
      list: rows.map(({ userid, avatar, nick, stime, money }) => ({
        ...{ userid, avatar, nick, stime, money },
      })),
    }
  },

  '/idols/join/rank': ({ user, body }) => rankingOf(projectOf(body.id), user?.id),

  '/idols/join/buystats': ({ me, body }) => ({ stats: soldOf(projectOf(body.yyaid), me.id) }),
})
