/*
 * Answers requests for charity projects and organizations from the catalogue, without changing
 * anything. A search turns the request into a test for a single project, filters the catalogue
 * with it and then cuts out the wanted page. Lists send short rows, and only the detail page sends
 * a full project.
 */
import type { CharityDetail, CharityHome, CharityOrganization } from '@/areas/charity/charityRecord'
import { area, number, page, text, type Body } from '../../core/area'
import {
  config,
  hasPrice,
  organizationOf,
  organizations,
  projectOf,
  projects,
  regionName,
  toProject,
  toRow,
  type Project,
} from './catalogue'

/** Searching for charity projects. */

/** Number of related projects on the page of a project. */
const RELATED = 4

/** Filters a list of projects. Several values of the same filter are alternatives. */
function matching(body: Body) {
  const { btorgid, query, minprice, maxprice } = body
  const words = text(query).trim()
  // A bound of 0 counts as not set: 100 and 0 find the projects from 100 yuan upwards.
  const [least, most] = [number(minprice), number(maxprice)]
  // A missing or empty list allows everything. The chosen values are converted first, because
  // `includes` compares strictly and "2" would not match the id 2.
  const allows = (chosen: unknown, id: number) =>
    !Array.isArray(chosen) || !chosen.length || chosen.map(number).includes(id)
  // The filters must all hold. Empty search words match every title, since each string includes
  // the empty one.
  return (project: Project) =>
    (!number(btorgid) || project.btorgid === number(btorgid)) &&
    (project.title.includes(words) || organizationOf(project.btorgid).title.includes(words)) &&
    // Projects without a fixed price match no price range.
    (!(least || most) || hasPrice(project)) &&
    project.price >= least &&
    (!most || project.price <= most) &&
    allows(body.region, project.region) &&
    allows(body.gyobject, project.type) &&
    allows(body.gyfeedback, project.gyfeedback)
}

// In the index, a `size` of 0 becomes undefined, so `slice` returns the whole category instead of
// an empty list.
area({
  '/benefit/config': () => ({ config }),

  '/benefit/index': ({ body }): CharityHome => ({
    orgs: organizations.map(({ id, icon, title }) => ({ id, icon, title })),
    ttlorgs: organizations.length,
    ttlpros: projects.length,
    category: config.rktype.map(({ id, name }) => ({
      name,
      list: projects
        .filter(({ type }) => type === id)
        .slice(0, number(body.size) || undefined)
        .map(toRow),
    })),
  }),

  '/benefit/dolist': ({ body }) => ({
    list: page(projects.filter(matching(body)), body).map(toRow),
  }),

  '/benefit/orgs': ({ body }): { orgs: CharityOrganization } => {
    const { icon, title, region, desc } = organizationOf(number(body.orgid))
    return { orgs: { icon, title, desc, cregion: regionName(region) } }
  },

  '/benefit/detail': ({ body }): CharityDetail => {
    const found = projectOf(number(body.id))
    // The project itself has the same type, so it must be excluded by its id.
    const related = projects.filter(({ id, type }) => type === found.type && id !== found.id)
    return { data: toProject(found), list: related.slice(0, RELATED).map(toRow) }
  },
})
