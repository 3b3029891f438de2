import { APIPATH } from '@/libs/config'
import { call, submit, write } from '@/libs/core'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import {
  OVERALL,
  type CharityUnit,
  type Contributor,
  type DonationCertificate,
  type ProjectStar,
  type Proof,
  type ProofRow,
  type RankedStar,
  type StarCharity,
  type UnitProposal,
} from './donationRecord'

const TOP = 10
/** Figures of a star without donations. */
const NOTHING: StarCharity['stats'] = { score: 0 }

/**
 * Rankings of stars and fans by their donations, and the proofs of donations. The record of a single star or donation
 * belongs to the page that shows it.
 */
export const useGySiteSrv = defineModule(
  'gySiteSrv',
  () => ({
    /** The leading stars, for the home tab. */
    tops: { irank: [] as RankedStar[] },
    /** Star rankings by all donations (`trank`) and by recent ones (`irank`), and the first rows of each. */
    trank: [] as RankedStar[],
    irank: [] as RankedStar[],
    tranktops: [] as RankedStar[],
    iranktops: [] as RankedStar[],
    /** Donations for a star, and the fans who contributed. */
    list: [] as ProofRow[],
    urank: [] as Contributor[],
    /** Stars in whose names a project received donations. */
    prostars: [] as ProjectStar[],
  }),
  {
    loadTop3(args: PagingArgs = {}) {
      return this.loadRows(['tops', 'irank'], APIPATH.gysite_top3, args, {
        onePage: true,
        find: (reply) => (reply as { datas?: { irank?: RankedStar[] } }).datas?.irank,
      })
    },

    async loadRank(args: { rtype: number; query?: string } & PagingArgs) {
      const key = args.rtype === OVERALL ? 'trank' : 'irank'
      const came = await this.loadRows(key, APIPATH.gysite_rank, args)
      if (came !== false && !args.query && !args.ismore) {
        this.initSet({ [`${key}tops`]: this[key].slice(0, TOP) })
      }
      return came
    },

    loadList(args: { starid: number; gyobject: number; query: string } & PagingArgs) {
      return this.loadRows('list', APIPATH.gysite_list, args)
    },

    loadUserRank(args: { starid: number } & PagingArgs) {
      return this.loadRows('urank', APIPATH.gysite_users, args, { from: 'users' })
    },

    loadProjectStars(args: { projectid: number } & PagingArgs) {
      return this.loadRows('prostars', APIPATH.gysite_stars, args, { from: 'stars' })
    },

    async loadStats(args: { starid: number }) {
      const datas = (await call<{ datas?: StarCharity }>(APIPATH.gysite_stats, args))?.datas
      return datas && { ...datas, stats: { ...NOTHING, ...datas.stats } }
    },

    async loadDetail(args: { id: number }) {
      const reply = await call<{ datas?: DonationCertificate }>(APIPATH.gysite_detail, args)
      const { datas } = reply ?? {}
      return datas && { ...datas, thumbs: datas.thumbs ?? [] }
    },

    async loadOrgs() {
      const reply = await call<{ btorgs?: CharityUnit[] }>(APIPATH.gysite_orgs)
      return reply && (reply.btorgs ?? [])
    },

    async loadProjects(args: { query: string; btorgid: number }) {
      const path = APIPATH.gysite_projects
      const reply = await call<{ projects: CharityUnit[] | null }>(path, args, {
        handlesFailure: true,
      })
      return reply && (reply.projects ?? [])
    },

    async doProjects(proposal: UnitProposal) {
      return (await submit<{ datas: object }>(APIPATH.gysite_doprojects, proposal))?.datas
    },

    doCertify: (proof: Proof) => write(APIPATH.gysite_certify, proof),
  },
  { shared: 'all' },
)
