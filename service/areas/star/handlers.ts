import { area, number, page, text } from '../../core/area'
import { creditCoins } from '../user/wallet'
import { checkIn, joinedBy, joinStars, scoreOf } from './stars'

const SIGN_IN_COINS = 5

area({
  '/starv2/mine/stars': ({ me }) => ({ stars: joinedBy(me.id) }),

  '/starv2/mine/join': ({ me, body }) => {
    joinStars(me.id, text(body.starids).split(',').filter(Boolean).map(Number))
    return { stars: joinedBy(me.id) }
  },

  '/starv2/daily/sign': ({ me, body }) => {
    const lxsigns = checkIn(me.id, number(body.id))
    creditCoins(me.id, SIGN_IN_COINS, '每日签到')
    return { coins: SIGN_IN_COINS, lxsigns }
  },

  '/user/userlevel/logs': ({ body }) => ({
    list: page(scoreOf(number(body.userid), number(body.starid)), body),
  }),
})
