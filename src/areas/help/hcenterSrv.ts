import { APIPATH } from '@/libs/config'
import { ask, parseAttachments, succeeded, write } from '@/libs/core'
import { withPlainText } from '@/libs/plainText'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import {
  toRow,
  type RefundRequest,
  type SentRow,
  type Ticket,
  type TicketRow,
} from './ticketRecord'

/** Category of a ticket or help article. */
export interface Category {
  id: number
  name: string
}

export interface ArticleRow {
  id: number
  title: string
  /** Web page that replaces the article. */
  link?: string
}

export interface Article extends ArticleRow {
  /** Text of the article as HTML. */
  data?: string
}

/** A ticket as received: the refund request is a JSON string. */
export type SentTicket = Omit<Ticket, 'refunds'> & { refunds?: string | null }

const options = { fail: '目前网络拥堵,请稍后再试.' }

/** The help centre and the user's tickets. */
export const useHcenterSrv = defineModule(
  'hcenterSrv',
  () => ({
    category: [] as Category[],
    articles: [] as ArticleRow[],
    events: [] as TicketRow[],
  }),
  {
    async loadCategory(): Promise<boolean> {
      if (this.category.length) return true
      const reply = await ask<{ categorys?: Category[] | null }>(APIPATH.hcenter_category)
      if (succeeded(reply)) this.category = reply.categorys ?? []
      return succeeded(reply)
    },

    loadArticles(args: { keyword: string; categoryid: number } & PagingArgs) {
      return this.loadRows('articles', APIPATH.hcenter_articles, args, { from: 'articles' })
    },

    async loadArticle(args: { id: number }): Promise<Article | undefined> {
      const reply = await ask<{ article: Article }>(APIPATH.hcenter_article, args)
      return succeeded(reply) ? reply.article : undefined
    },

    loadEvents(args: PagingArgs) {
      return this.loadRows('events', APIPATH.hcenter_events, args, {
        shape: (row) => toRow(row as SentRow),
      })
    },

    async loadDetail(ticket: { eventid: number }): Promise<Ticket | undefined> {
      const reply = await ask<{ event: SentTicket }>(APIPATH.hcenter_detail, ticket)
      if (!succeeded(reply) || !reply.event) return undefined
      const { refunds, step, ...event } = reply.event
      const request = parseAttachments<RefundRequest>(refunds ?? '')
      return {
        ...withPlainText(event, 'data'),
        step: step && { ...step, marks: step.marks ?? [] },
        refunds: request.datas ? (request as RefundRequest) : null,
      }
    },

    /** Closes a ticket with the author's rating (1), or reopens it (0). */
    doStatus: (status: { eventid: number; isclose: 0 | 1; score?: number }) =>
      write(APIPATH.hcenter_dostatus, status, options),

    /** Refuses a refund. */
    doReject: (refusal: { eventid: number; data: string }) =>
      write(APIPATH.hcenter_doreject, refusal, options),
  },
  { shared: ['category', 'articles'] },
)
