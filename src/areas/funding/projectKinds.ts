import type { Component } from 'vue'
import { preloadedComponent } from '@/components/loading/lazyComponent'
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

/** The main button of a project's page. It opens a page, or the panel of this kind of project. */
interface Action {
  text: string
  page?: string
  query?: Record<string, unknown>
  /** The button also works after the project has ended. */
  always?: boolean
}

/** Differences between the project pages, by kind of project. */
interface KindPage {
  /**
   * Blocks above and below the station and its chat room. Each block gets the `project` and its `ranking`. Whenever the
   * page loads, it passes a new project object, and the blocks load their own data again.
   */
  above?: Component[]
  below: Component[]
  /** The lowest price for taking part, or the reward for a task. */
  price: (project: Project) => { amount?: number | string; unit: string; plain?: boolean }
  action: (project: Project, own: Ranking['mine']) => Action
  /**
   * The sheet where users take part. It gets the `project`, the current choice as its model, and the result of
   * `prepare`. It passes a `Basket` to the checkout.
   */
  panel?: Component
  /** Loads the data for the panel. The panel stays closed if this fails. */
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
  panel: preloadedComponent(() => import('./GoodsPanel.vue')),
  prepare: async ({ id, goods }) => !!goods.length && { bought: await buyStats(id) },
  checkout: '/pages/mine/payment/idols',
}

const kinds: Record<ProjectKind | 'splash', KindPage> = {
  [GOODS]: sale,
  [BATTLE]: { ...sale, above: [BattleStandings] },
  [AUCTION]: {
    below: [AuctionStandings, RiskNotice, SupporterRanking],
    // Without a start price, the first bid is at least one step.
    price: ({ amount, goods }) => ({ amount: amount || goods[0]?.price, unit: '起' }),
    action: () => ({ text: '竞拍出价' }),
    panel: preloadedComponent(() => import('./AuctionPanel.vue')),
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
    panel: preloadedComponent(() => import('./CheckInPanel.vue')),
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
