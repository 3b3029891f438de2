import type { UserReply } from '@/state/userRecord'
import { area } from '../../core/area'
import { unreadMessages } from '../chat/conversations'
import { unseenTickets } from '../help/tickets'
import { realNameFor } from '../identity/identity'
import { starsOf } from '../star/fans'
import { stationFor } from '../station/stations'
import { unreadNotices } from './notices'
import { asSent } from './profiles'

/** Everything that the app loads about its user at once. */
area({
  '/user/basicv2': ({ me }): UserReply => {
    const station = stationFor(me.id)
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
      // For the members of a station it is its head who is verified.
      idcard: realNameFor(me.id, station?.userid ?? me.id),
      station,
    }
  },
})
