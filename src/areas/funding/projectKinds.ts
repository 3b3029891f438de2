import type { Component } from 'vue'
import { fetchAhead } from '@/components/loading/fetchLater'
import { useAuctionSrv } from './auctionSrv'
import AuctionStandings from './AuctionStandings.vue'
import BattleStandings from './BattleStandings.vue'
import CheckInChart from './CheckInChart.vue'
import CheckInRanking from './CheckInRanking.vue'
import GoodsSales from './GoodsSales.vue'
import { buyStats } from './idolsService'
import {
  AUCTION,
  BATTLE,
  CHECK_IN,
  GOODS,
  isSplash,
  TASK,
  type Project,
  type ProjectKind,
  type Ranking,
} from './projectRecord'
import RiskNotice from './RiskNotice.vue'
import { useSignSrv } from './signSrv'
import SplashCompetition from './SplashCompetition.vue'
import SplashRules from './SplashRules.vue'
import SupporterRanking from './SupporterRanking.vue'
import TaskRanking from './TaskRanking.vue'

/** What the main button of a project says. It opens a page, or else the panel of the kind. */
interface Action {
  text: string
  page?: string
  query?: Record<string, unknown>
  /** Also when the project is over. */
  always?: boolean
}

/** What the page of a project has of its own, by the kind of the project. */
interface KindPage {
  /**
   * What stands over and under the station and its chat room. Each block gets the `project` and its
   * `ranking`; with every load of the page comes a new project, and a block loads what it needs beside.
   */
  above?: Component[]
  below: Component[]
  /** From how much on one can take part. */
  price: (project: Project) => { amount?: number | string; unit: string; plain?: boolean }
  action: (project: Project, own: Ranking['mine']) => Action
  /**
   * The sheet in which one takes part. It gets the `project`, what was chosen so far as its model, and
   * what `prepare` gave; it hands a `Basket` to the checkout.
   */
  panel?: Component
  /** What the panel needs to know first. Without it the panel stays closed. */
  prepare?: (project: Project) => Promise<object | false>
  checkout?: string
}

const lowest = ({ goods }: Project) => ({
  amount: goods.map(({ price }) => price).sort((one, other) => one - other)[0],
  unit: '起',
})

const sale: KindPage = {
  below: [RiskNotice, GoodsSales, SupporterRanking],
  price: lowest,
  action: () => ({ text: '立刻购买' }),
  panel: fetchAhead(() => import('./GoodsPanel.vue')),
  prepare: async ({ id, goods }) => !!goods.length && { bought: await buyStats(id) },
  checkout: '/pages/mine/payment/idols',
}

const kinds: Record<ProjectKind | 'splash', KindPage> = {
  [GOODS]: sale,
  [BATTLE]: { ...sale, above: [BattleStandings] },
  [AUCTION]: {
    below: [AuctionStandings, RiskNotice, SupporterRanking],
    price: ({ amount }) => ({ amount, unit: '起' }),
    action: () => ({ text: '竞拍出价' }),
    panel: fetchAhead(() => import('./AuctionPanel.vue')),
    async prepare({ id, goods: [item] }) {
      const terms = item && (await useAuctionSrv().loadMinprice({ yyaid: id, store: item.store }))
      return terms ? { terms } : false
    },
    checkout: '/pages/mine/payment/idols_auction',
  },
  [CHECK_IN]: {
    above: [CheckInChart],
    below: [RiskNotice, CheckInRanking],
    price: lowest,
    action: () => ({ text: '立即签到' }),
    panel: fetchAhead(() => import('./CheckInPanel.vue')),
    async prepare({ id, goods }) {
      const mine = goods.length ? await useSignSrv().loadMines({ id }) : undefined
      return mine ? { mine } : false
    },
    checkout: '/pages/mine/payment/idols_sign',
  },
  [TASK]: {
    below: [TaskRanking],
    price: ({ coinprice }) => ({ amount: `${coinprice}Kiv币`, unit: '/次', plain: true }),
    action: ({ id }) => ({ text: '领取任务', page: '/pages/idols/detail_task', query: { id } }),
  },
  splash: {
    ...sale,
    below: [SplashCompetition, RiskNotice, GoodsSales, SplashRules],
    action: ({ id }, own) =>
      own
        ? {
            text: '支持凭证',
            page: '/pages/idols/coopen_paycertify',
            query: { s: `${id};${own.userid}` },
            always: true,
          }
        : { text: '支持' },
    checkout: '/pages/mine/payment/idols_coopen',
  },
}

export const kindOf = (project: Project): KindPage =>
  kinds[isSplash(project) ? 'splash' : project.ostype]
