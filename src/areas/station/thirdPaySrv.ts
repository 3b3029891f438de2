import type { OrderCharge, OrderRecord } from '@/areas/order/orderRecord'
import { APIPATH } from '@/libs/config'
import { call } from '@/libs/core'
import { defineModule } from '@/state/defineModule'

const fail = '网络抖动了一下,请重试哟...'

/** Returns the response, or false after a toast has shown the reason. */
const build = (path: string) => async (order: object) =>
  (await call<OrderCharge>(path, order, { fail, isWrite: true })) ?? false

/** Orders with their own endpoints: placements, charity and custom merchandise. */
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
