import type { UserReply } from '@/state/userRecord'
import { area } from '../../core/area'
import { unreadMessages } from '../chat/conversations'
import { unseenTickets } from '../help/tickets'
import { realNameFor } from '../identity/identity'
import { starsOf } from '../star/fans'
import { toOwnStation } from '../station/stations'
import { unreadNotices } from './notices'
import { asSent } from './profiles'

/** All data about the signed-in user that the app loads at once. */
area({
  '/user/basicv2': ({ me }): UserReply => {
    const station = toOwnStation(me.id)
    return {
      user: asSent(me),
      config: {
        webims: unreadMessages(me.id),
        sitemsgs: unreadNotices(me.id),
        hcenters: unseenTickets(me.id),
        weibo: { url: 'https://weibo.example/zelvo', name: 'Zelvo官方微博' },
        hzemail: 'hello@zelvo.example',
      },
      stars: starsOf(me.id),
      // Members of a station get the verification of its head.
      idcard: realNameFor(me.id, station?.userid ?? me.id),
      station,
    }
  },
})
