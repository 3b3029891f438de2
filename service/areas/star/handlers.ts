import type { CommunityConfig } from '@/areas/star/starIdxSrv'
import { area, number, page, text } from '../../core/area'
import { creditCoins } from '../user/wallet'
import { monthOf, weekOf } from '../daily/checkIns'
import { CHECK_IN_COINS, countDailyTask, dailyTasksOf } from '../daily/dailyTasks'
import { starsOf } from './fans'
import { checkIn, checkInsOf, findStars, joinStars, remind, scoreLogs } from './stars'
import { popularTags } from './tags'
import { PLATFORMS, writerOf } from './writers'

area({
  '/starv2/index/config': ({ user }): CommunityConfig => ({
    tags: popularTags(),
    dicts: { pf: PLATFORMS },
    writer: (user && writerOf(user.id)) ?? null,
  }),

  '/starv2/index/lstars': ({ body }) => ({ stars: page(findStars(text(body.query).trim()), body) }),

  '/starv2/mine/stars': ({ me }) => ({ stars: starsOf(me.id) }),

  '/starv2/mine/join': ({ me, body }) => {
    joinStars(me.id, text(body.starids).split(',').filter(Boolean).map(Number))
    return { stars: starsOf(me.id) }
  },

  '/starv2/daily/sign': ({ me, body }) => {
    const lxsigns = checkIn(me.id, number(body.starid))
    creditCoins(me.id, CHECK_IN_COINS, '每日签到')
    countDailyTask(me.id, 'checkIn')
    return { coins: CHECK_IN_COINS, lxsigns }
  },

  '/starv2/daily/signtip': ({ me, body }) =>
    remind(me.id, number(body.starid), number(body.signtip) === 1),

  '/starv2/daily/sgstats': ({ me, body }) => ({
    list: monthOf(checkInsOf(me.id, number(body.starid))),
  }),

  '/starv2/daily/tasks': ({ user: { id } = { id: 0 }, body }) => ({
    dtasks: { tasks: dailyTasksOf(id), sign: weekOf(checkInsOf(id, number(body.starid))) },
  }),

  '/user/userlevel/logs': ({ body }) => ({
    list: page(scoreLogs(number(body.userid), number(body.starid)), body),
  }),
})
