/*
 * Serves the public lists and details of projects and adds projects to the site's search. Search
 * and index share found, which returns only online projects, while requests about a single project
 * go through projectFor. Rows are filtered first, then cut to a page, then turned into cards.
 */
import { ONLINE } from '@/areas/funding/projectRecord'
import { area, number, page, text } from '../../core/area'
import { addSearch } from '../home/search'
import { findStar } from '../star/stars'
import { stationById } from '../station/stations'
import {
  funding,
  joinsOf,
  ownProject,
  profileOf,
  projectFor,
  rankingOf,
  soldOf,
  toCard,
  toProject,
  type StoredProject,
} from './projects'

/** Public requests of funding projects. */

const starOf = ({ sid }: StoredProject) => findStar(stationById(sid).starid)?.star ?? ''

/** Finds online projects by their title or the name of their star. */
function found(query: string): StoredProject[] {
  // An empty query is contained in every text, so it returns all online projects.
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
      ({ sid }) => !userid || stationById(sid).userid === userid,
    )
    return { list: page(rows, body).map(toCard) }
  },

  '/idols/detail': (call) => {
    // Editing requires the right F004 in the project's own station and replaces the check of
    // projectFor. The same flag makes toProject return the edit view.
    const isEdited = !!number(call.body.edit)
    const project = isEdited ? ownProject(call.me, call.body.id, 'F004') : projectFor(call)
    return { datas: toProject(project, isEdited) }
  },

  '/idols/join': (call) => {
    // toReversed makes a copy, so the order of the list from joinsOf isn't disturbed. Reversing
    // comes before paging; otherwise only the rows within each page would be turned round.
    const rows = page(joinsOf(projectFor(call)).toReversed(), call.body)
    return {
      list: rows.map((join) => ({ ...profileOf(join), stime: join.stime, money: join.money })),
    }
  },

  '/idols/join/rank': (call) => rankingOf(projectFor(call), call.user?.id),

  '/idols/join/buystats': (call) => ({ stats: soldOf(projectFor(call), call.me.id) }),
})
