import type { FreeOrders } from '@/areas/campaign/freeOrders'
import { area } from '../../core/area'
import { seconds } from '../../core/clock'
import { db, publicProfile, isGone } from '../../core/db'

/** Who has won free orders at a payment provider, as the provider tells. */

const SO_FAR = 18_326
/** Seconds from one to the next. */
const APART = 97

area({
  '/activity/alipay/order': (): { datas: FreeOrders } => ({
    datas: {
      nsize: SO_FAR,
      list: db.users
        .filter((user) => !isGone(user))
        .map(({ id }, index) => ({
          user: publicProfile(id),
          paytime: seconds() - (index + 1) * APART,
        })),
    },
  }),
})
