/*
 * Keeps organizations and their projects in one store, where an optional `finder` decides who sees
 * an entry. Lookups, lists and the checks for duplicates go through the same visibility filter, so
 * a proposal behaves like a catalogue entry for its finder and doesn't exist for others.
 * Publishing removes the finder, which opens the entry to everybody.
 */
import type { CharityUnit, UnitProposal } from '@/areas/charity/donationRecord'
import { area, isOwnFile, number, refuse, text, typedText } from '../../core/area'
import { art, nextId, records } from '../../core/db'
import { unchangeable, onCorrectedForm } from '../../core/once'
import { config, organizations, projects } from './catalogue'

/**
 * The organizations and projects that a proof can name: those of the catalogue, and those that fans propose. A proposed
 * one is visible to other users only after a proof for it was verified.
 */

interface Unit extends CharityUnit {
  /** The user who proposed it. As long as it is set, nobody else sees the entry. */
  finder?: number
}

interface Organization extends Unit, Partial<Pick<UnitProposal, 'contact' | 'icon'>> {}

/**
 * `btorgid` is the id of the organization that the project belongs to; lookups of projects depend
 * on it.
 */
interface Project extends Unit, Pick<UnitProposal, 'ads'> {
  btorgid: number
}

/**
 * Entries are new objects without a finder, so they are visible to everybody. Proposals and
 * publishing change this store and not the lists of the catalogue.
 */
const units = records(() => ({
  organizations: organizations.map(({ id, title }): Organization => ({ id, name: title })),
  projects: projects.map(({ id, title, ads, btorgid }): Project => ({
    id,
    name: title,
    ads,
    btorgid,
  })),
}))

/**
 * A missing finder defaults to the viewer and therefore matches. For viewer 3, an entry without a
 * finder passes, and one with finder 5 doesn't.
 */
const foundBy =
  (userid: number) =>
  ({ finder = userid }: Unit) =>
    finder === userid

const organizationsFor = (userid: number) => units.organizations.filter(foundBy(userid))
const projectsFor = (userid: number, btorgid: number) =>
  units.projects.filter((project) => project.btorgid === btorgid).filter(foundBy(userid))

/** Returns the organization and the project that a user's proof names. */
export function unitsOf(userid: number, gyorg: unknown, gyproject: unknown) {
  const organization =
    organizationsFor(userid).find(({ id }) => id === number(gyorg)) ?? refuse('请选择公益组织')
  // Searches only within the organization found above, so a project of another organization is
  // refused even if the user may see it.
  const project =
    projectsFor(userid, organization.id).find(({ id }) => id === number(gyproject)) ??
    refuse('请选择公益项目')
  return { organization, project }
}

/** Makes a project and its organization visible to everybody. */
export function publish(projectid: number) {
  // With an unknown id both lookups find nothing and nothing changes. Other proposed projects of
  // the same organization keep their finder and stay hidden.
  const project = units.projects.find(({ id }) => id === projectid)
  const organization = units.organizations.find(({ id }) => id === project?.btorgid)
  delete project?.finder
  delete organization?.finder
}

/**
 * Copies only id and name, so that the finder and the contact aren't sent to the phone.
 */
const toWire = ({ id, name }: Unit): CharityUnit => ({ id, name })

onCorrectedForm({ '/benefit/gysite/doprojects': unchangeable })

area({
  '/benefit/gysite/orgs': ({ me }) => ({ btorgs: organizationsFor(me.id).map(toWire) }),

  '/benefit/gysite/projects': ({ me, body }) => {
    // An empty query matches every name, so it lists all visible projects of the organization.
    const words = text(body.query).trim()
    const found = projectsFor(me.id, number(body.btorgid)).filter(({ name }) =>
      name.includes(words),
    )
    return { projects: found.map(toWire) }
  },

  '/benefit/gysite/doprojects': ({ me, body }) => {
    const words = (field: string, name: string) => typedText(body[field], 100, name)
    // Anything but an own file becomes an empty string, which lets the project's picture fall back
    // to the default below.
    const picture = (field: string) => (isOwnFile(text(body[field])) ? text(body[field]) : '')
    const [title, name] = [words('title', '公益单位'), words('name', '公益项目')]
    if (!config.gyobject.some(({ id }) => id === number(body.gyobject))) refuse('请先选择公益类型')
    if (!title) refuse('请填写公益单位名称')
    if (!name) refuse('请填写项目名称')

    const finder = me.id
    // Reuses an organization that the user can see. A hidden one of another user isn't found, so
    // two users can each propose the same name and get separate entries.
    let organization = organizationsFor(finder).find((other) => other.name === title)
    if (!organization) {
      const id = nextId('charityOrganization', 1001)
      organization = {
        id,
        name: title,
        finder,
        contact: words('contact', '联系方式'),
        icon: picture('icon'),
      }
      units.organizations.push(organization)
    }
    const btorgid = organization.id
    // Can only refuse for an organization that existed before, because a new one has no projects
    // yet. A refusal therefore leaves no empty organization behind.
    if (projectsFor(finder, btorgid).some((other) => other.name === name))
      refuse('该公益项目已存在')
    const ads = picture('ads') || art('red-heart', '600x400')
    // The project gets a finder even if its organization is already public, so it stays hidden
    // until it is published itself.
    const project = { id: nextId('charityProject', 10001), name, finder, btorgid, ads }
    units.projects.push(project)
    return { datas: toWire(project) }
  },
})
