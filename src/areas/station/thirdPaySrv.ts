import type { OrderCharge, OrderRecord } from '@/areas/order/orderRecord'
import { APIPATH } from '@/libs/config'
import { call } from '@/libs/core'
import { defineModule } from '@/state/defineModule'

const fail = '网络抖动了一下,请重试哟...'

/** Gives the reply, or false after the person has read why there is none. */
const build = (path: string) => async (order: object) =>
  (await call<OrderCharge>(path, order, { fail, isWrite: true })) ?? false

/** Orders by paths of their own: placements, charity and custom merchandise. */
export const useThirdPaySrv = defineModule(
  'thirdPaySrv',
  () => ({ order: {} as Partial<OrderRecord> }),
  {
    async loadOrder(args: { id: number }) {
      const reply = await call<{ datas: OrderRecord }>(APIPATH.thirdpay_detail, args, { fail })
      if (reply) this.order = reply.datas
    },
    buildResosurce: build(APIPATH.thirdpay_resource),
    buildBenefit: build(APIPATH.thirdpay_benefit),
    buildCustom: build(APIPATH.thirdpay_custom),
  },
)
