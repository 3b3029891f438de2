import { computed, onScopeDispose, ref, watch } from 'vue'
import { isPaid, type OrderCharge, type PayChoice } from '@/areas/order/orderRecord'
import { orderDetail } from '@/areas/order/orderService'
import { useBusy } from '@/components/useBusy'
import { useParentPopup } from '@/components/popups/usePopup'
import { IdolsPayType, PayType, type PayChannel } from '@/libs/constants'
import { addMoney, amountDue, showToast, succeeded, timesMoney, type Amount } from '@/libs/core'
import { useEvent } from '@/platform/events'
import { usePage } from '@/platform/pages'
import { setStorage } from '@/platform/storage'
import { useConfigSrv } from '@/state/configSrv'
import type { OwnedCard } from '@/state/squareRecord'
import { useSquareSrv } from '@/state/squareSrv'
import { useUserSrv } from '@/state/userSrv'
import { isOutcomePending, mayPayNow, notifyPaid, payInApp, type AppPayment } from './payment'

type Missing = string | boolean | undefined

/** The item to pay for, and the options of its payment. */
export interface Purchase extends Pick<
  AppPayment,
  'unlisted' | 'paid' | 'unclear' | 'refused' | 'thanks' | 'next' | 'inPlace'
> {
  /** Price before a discount card. */
  price: Amount
  /** Uses the payment channels of funding projects. */
  isidols?: boolean
  /** No channel is preselected (otherwise Alipay is). Changing the channel resets the discount card. */
  unmarked?: boolean
  /** Usage area for discount cards. Without it, the payment accepts no card. */
  ustype?: number
  /** Fee of a channel, as a fraction of the price. */
  feeRatio?: (channel: PayChannel) => number
  /** Returns a message if required input is missing, or false if the payer has already seen the reason. */
  check?: (channel: PayChannel) => Missing | Promise<Missing>
  /**
   * Whether the items are still in the user's cart. Another window of the app may have ordered them. `isOrdered` is true
   * after an order from here, which may have removed them itself.
   */
  isInCart?: (isOrdered: boolean) => boolean
  /** Creates the order; see `AppPayment` for the result. */
  order: (choice: PayChoice) => Promise<OrderCharge | null | false>
  /** Stores the purchase for the page that takes the screenshot of a transfer, and returns its path. */
  transfer?: () => string
  /** Stores the purchase for the page that pays from the funds of a fan station, and returns its path. */
  station?: (choice: PayChoice) => string
}

declare module '@/platform/storage' {
  interface Stored {
    /** The discount card for the page that takes the payment. */
    vcard: OwnedCard | null
    /** The purchase to pay from the funds of a fan station. */
    stationpay: object
  }
}

/** Permission to spend the money of a fan station. */
const SPEND = 'F003'

/**
 * Handles a payment from the choice of a channel to its outcome. All payment panels and checkout pages use it:
 *
 *     const { channel, total, busy, pay } = usePayment(() => ({ price: price.value, order }))
 *     <PayChannels v-model="channel" />
 *     <button :disabled="busy" @click="pay">确认支付</button>
 */
export function usePayment(purchase: () => Purchase) {
  const configSrv = useConfigSrv()
  const squareSrv = useSquareSrv()
  const userSrv = useUserSrv()
  const { busy, run } = useBusy()
  const { close } = useParentPopup()
  const from = usePage()
  // The user may have opened this panel again while an earlier payment was pending. Close it when that payment
  // succeeds, so that they don't pay twice.
  if (isOutcomePending()) useEvent('onOrderPaid', close)

  const { isidols, unmarked } = purchase()
  const preset = (isidols ? IdolsPayType : PayType).app[0]
  const channel = ref<PayChannel | undefined>(unmarked ? undefined : preset)

  const card = computed(() => (purchase().ustype ? squareSrv.setCard : null))
  const due = computed(() => amountDue(purchase().price, card.value))
  const fee = computed(() => {
    const ratio = channel.value && purchase().feeRatio?.(channel.value)
    return ratio ? timesMoney(due.value, ratio) : 0
  })
  const total = computed(() => addMoney(due.value, fee.value))
  /** Total without the discount card. */
  const full = computed(() => addMoney(purchase().price, fee.value))

  /** A discount card is chosen for one payment only. */
  const dropCard = () => squareSrv.initSet({ setCard: null })
  onScopeDispose(dropCard)
  if (unmarked) watch(channel, dropCard)

  /** Stores the discount card before the popup closes, because closing resets the card. */
  function handOver(page: string) {
    setStorage('vcard', card.value)
    close()
    from.open(page)
  }

  /** Number of the unpaid order that was created here. */
  let unpaid = ''
  /** Ends the payment if its order has been paid since, for example on another phone. */
  async function isSettled() {
    const earlier = unpaid && (await orderDetail(unpaid))
    if (!earlier || !isPaid(earlier)) return false
    unpaid = ''
    close()
    showToast('该订单已支付，请勿重复付款')
    notifyPaid()
    return true
  }

  const pay = () =>
    run(async () => {
      // Copy the options: the panel may be closed before the payment ends.
      const { check, isInCart, order, transfer, station, ustype, ...options } = { ...purchase() }
      if (!channel.value) return showToast('请选择支付渠道哟!')
      // The total may change during `check`. The payer has only agreed to the one on the screen.
      const payable = total.value
      // Paid goods have left the cart. The payer has to see this reason, not that the cart has changed.
      if (await isSettled()) return
      const problem = await check?.(channel.value)
      if (problem === false) return
      if (typeof problem === 'string') return showToast(problem)
      // The postage is unknown until `check` has loaded the address. Not every service compares the totals.
      if (!Object.is(total.value, payable)) return showToast('价格有变动，请确认后重新付款')
      if (isInCart && !isInCart(!!unpaid)) {
        close()
        return showToast('购物车已变更，请重新结算')
      }

      const { id: paytype, channel: code } = channel.value
      const choice: PayChoice = { paytype, channel: code, payable }
      if (ustype) choice.vcardid = card.value?.id ?? 0
      if (code === 'transfer' && transfer) {
        if (await mayPayNow(close)) handOver(transfer())
        return
      }
      if (code === 'prjpay' && station) {
        if (userSrv.hasRight(SPEND, '您并无提现操作权限,无法进行购买.')) handOver(station(choice))
        return
      }
      if (!/alipay|wx/.test(code)) return showToast('支付渠道对接中...')
      await payInApp({
        ...options,
        channel: code,
        from,
        async order() {
          const reply = await order(choice)
          if (reply && succeeded(reply)) unpaid = reply.ordersn
          return reply
        },
        paid() {
          unpaid = ''
          options.paid?.()
        },
        close,
        // The configuration contains fees and postage, which may have changed.
        refused: () =>
          Promise.all([
            options.refused?.(),
            configSrv.loadConfig({ skipCache: true }),
            userSrv.recheckAddress(),
          ]),
      })
    })

  return { channel, due, fee, total, full, card, busy, pay }
}
