import { APIPATH } from '@/libs/config'
import { write } from '@/libs/core'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import type { Question } from './quiz'

/** The fans of a star as a study group, with the number of questions they have answered. */
export interface StudyGroup {
  star: string
  /** Empty for the group of users who study without a star. */
  avatar: string
  /** Answered questions this month, and in total. */
  istats: number
  stats: number
}

interface Answers {
  starid: number
  questionids: Record<number, string>
}

const fail = '网络出现了波动,请重试'

/** The daily questions, and the ranking of the study groups. */
export const useSubjectSrv = defineModule(
  'subjectSrv',
  () => ({
    datas: [] as Question[],
    /** Total number of questions in the series. */
    total: 0,
    list: [] as StudyGroup[],
    /** The first three groups, for the home tab. */
    indexList: [] as StudyGroup[],
    /** Resolves when the request with the answers of the last visit has finished. */
    sent: undefined as Promise<void> | undefined,
  }),
  {
    /** `minid` is the id of the question answered last. */
    loadStats(args: PagingArgs & { starid: number; minid: number }) {
      return this.loadRows(
        'datas',
        APIPATH.subject_data,
        { limit: 10, ...args },
        {
          fail,
          onReply: ({ total }: { total?: number }) => {
            if (!args.ismore) this.total = total || this.total
          },
        },
      )
    },

    /** Sends answers as text, by question id. */
    doSubmit: (body: Answers) => write(APIPATH.subject_submit, body, { fail }),

    /** Sends the answers of a page that has closed. The next quiz page waits for this request. */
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
