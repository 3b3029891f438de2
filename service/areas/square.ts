/*
 * Answers the coin plaza's requests: the main page gets fixed settings with empty lists, and the
 * other two read the user's cards.
 */
import type { PlazaConfig } from '@/state/squareSrv'
import { area, number, page, text } from '../area'
import { cards, countUsable, freeCards, USAGE } from '../cards'

/** The coin plaza. */
const config: PlazaConfig = {
  shakeCoins: 5,
  ostype: { 1: '代金卡', 2: '折扣卡', 4: '实物' },
  ustype: USAGE,
}

export const square = area({
  '/square/index/main': () => ({ config, nsize: 0, shakes: [], acts: [], cachs: [] }),

  '/square/mine/vcards': ({ me, body }) => {
    const held = text(body.ustype)
      ? freeCards(me.id, number(body.ustype))
      : cards.held.filter(({ userid }) => userid === me.id)
    // A negative value keeps cards in every state. Otherwise isuse must match exactly, so 0
    // filters too.
    const isuse = number(body.isuse)
    return { mcards: page(isuse < 0 ? held : held.filter((card) => card.isuse === isuse), body) }
  },

  '/square/mine/unUseCards': ({ user, body }) => ({
    mcards: user ? countUsable(user.id, number(body.ustype)) : 0,
  }),
})
