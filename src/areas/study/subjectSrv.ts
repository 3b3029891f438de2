import { APIPATH } from '@/libs/config'
import { write } from '@/libs/core'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import type { Question } from './quiz'

/** The fans of a star as a study group, with how many questions they have answered. */
export interface StudyGroup {
  star: string
  /** Empty for those who study for no star. */
  avatar: string
  /** This month, and in all. */
  istats: number
  stats: number
}

interface Answers {
  starid: number
  questionids: Record<number, string>
}

const fail = '网络出现了波动,请重试'

/** The questions of the day, and the groups that study them. */
export const useSubjectSrv = defineModule(
  'subjectSrv',
  () => ({
    datas: [] as Question[],
    /** How many there are in the series. */
    total: 0,
    list: [] as StudyGroup[],
    /** The first three, for the home tab. */
    indexList: [] as StudyGroup[],
    /** Settles when the answers of the last visit have arrived. */
    sent: undefined as Promise<void> | undefined,
  }),
  {
    /** `minid` is the question that was answered last. */
    loadStats(args: PagingArgs & { starid: number; minid: number }) {
      return this.loadRows(
        'datas',
        APIPATH.subject_data,
        { limit: 10, ...args },
        {
          fail,
          also: (reply) => {
            if (!args.ismore) this.total = Number((reply as { total?: number }).total) || 0
          },
        },
      )
    },

    /** Sends what was answered, as texts by the ids of the questions. */
    doSubmit: (body: Answers) => write(APIPATH.subject_submit, body, { fail }),

    /** Sends the answers of a page that has closed; the next page waits until they have arrived. */
    async send(body: Answers, arrived: () => void) {
      const sending = this.doSubmit(body).then((isDone) => void (isDone && arrived()))
      this.sent = sending
      await sending
    },

    async getDjstats(args: PagingArgs = {}) {
      const count = await this.loadRows('list', APIPATH.subject_djstats, args, {
        fail,
      })
      if (count !== false && !args.ismore) this.indexList = this.list.slice(0, 3)
      return count
    },
  },
  { shared: ['list', 'indexList'] },
)
