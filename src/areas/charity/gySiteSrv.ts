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
/** The figures of a star in whose name nothing was given yet. */
const NOTHING: StarCharity['stats'] = { score: 0 }

/**
 * Stars and fans by what was given, and the proofs of it. Of one star or donation each page keeps its own
 * record.
 */
export const useGySiteSrv = defineModule(
  'gySiteSrv',
  () => ({
    /** The stars that lead just now. */
    tops: { irank: [] as RankedStar[] },
    /** All stars, by all donations and by the latest; and the first of them. */
    trank: [] as RankedStar[],
    irank: [] as RankedStar[],
    tranktops: [] as RankedStar[],
    iranktops: [] as RankedStar[],
    /** The donations for a star, and its fans by what they gave. */
    list: [] as ProofRow[],
    urank: [] as Contributor[],
    /** The stars in whose names a project got money. */
    prostars: [] as ProjectStar[],
  }),
  {
    loadTop3(args: PagingArgs = {}) {
      return this.loadRows(['tops', 'irank'], APIPATH.gysite_top3, args, {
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
      return (await call<{ datas: DonationCertificate }>(APIPATH.gysite_detail, args))?.datas
    },

    async loadOrgs() {
      return (await call<{ btorgs: CharityUnit[] }>(APIPATH.gysite_orgs))?.btorgs
    },

    async loadProjects(args: { query: string; btorgid: number }) {
      const path = APIPATH.gysite_projects
      const reply = await call<{ projects: CharityUnit[] | null }>(path, args)
      return reply && (reply.projects ?? [])
    },

    async doProjects(proposal: UnitProposal) {
      return (await submit<{ datas: object }>(APIPATH.gysite_doprojects, proposal))?.datas
    },

    doCertify: (proof: Proof) => write(APIPATH.gysite_certify, proof),
  },
  { shared: 'all' },
)
