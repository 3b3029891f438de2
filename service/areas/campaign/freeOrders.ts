import type { FreeOrders } from '@/areas/campaign/freeOrders'
import { area } from '../../core/area'
import { seconds } from '../../core/clock'
import { db, publicProfile, isDeletedAccount } from '../../core/db'

/** Winners of free orders, as a payment provider would report them. */

const SO_FAR = 18_326
/** Seconds between two winners. */
const APART = 97

area({
  '/activity/alipay/order': (): { datas: FreeOrders } => ({
    datas: {
      nsize: SO_FAR,
      list: db.users
        .filter((user) => !isDeletedAccount(user))
        .map(({ id }, index) => ({
          user: publicProfile(id),
          paytime: seconds() - (index + 1) * APART,
        })),
    },
  }),
})
