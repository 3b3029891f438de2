import { APIPATH } from '@/libs/config'
import { defineModule, type PagingArgs } from '@/state/defineModule'

export interface FundingProject {
  id: number
  title: string
  avatar: string
  /** Its kind; 3 is an auction. */
  ostype?: number
  /** How often an auction has been extended. */
  ltimes?: number
  [field: string]: unknown
}

interface ProjectFilter extends PagingArgs {
  /** Projects of one launcher. */
  userid?: number
  isSearch?: unknown
  [filter: string]: unknown
}

const withAvatar = (project: FundingProject): FundingProject => ({
  ...project,
  avatar: project.avatar || '/static/image/null/DefaultAvatar.png',
})

/** Funding projects. */
export const useIdolsSrv = defineModule(
  'idolsSrv',
  () => ({
    list: [] as FundingProject[],
    /** Projects of one station, and those that a search found. */
    stationList: [] as FundingProject[],
    Qlist: [] as FundingProject[],
    detail: null as FundingProject | null,
  }),
  {
    loadList(args: ProjectFilter) {
      const key = args.userid ? 'stationList' : args.isSearch ? 'Qlist' : 'list'
      return this.loadRows(key, APIPATH.idols_list, args, { shape: withAvatar })
    },
  },
)
