import { computed, onScopeDispose, ref, watch } from 'vue'
import { isPaid, type OrderCharge, type PayChoice } from '@/areas/order/orderRecord'
import { orderDetail } from '@/areas/order/orderService'
import { useBusy } from '@/components/useBusy'
import { useOwnPopup } from '@/components/popups/usePopup'
import { IdolsPayType, PayType, type PayChannel } from '@/libs/constants'
import { addMoney, amountDue, showToast, timesMoney, type Amount } from '@/libs/core'
import { useEvent } from '@/platform/events'
import { usePage } from '@/platform/pages'
import { setStorage } from '@/platform/storage'
import { useConfigSrv } from '@/state/configSrv'
import type { OwnedCard } from '@/state/squareRecord'
import { useSquareSrv } from '@/state/squareSrv'
import { useUserSrv } from '@/state/userSrv'
import { isPaying, payInApp, type AppPayment } from './payment'

type Missing = string | boolean | undefined

/** What is paid for, and what differs from one payment to the next. */
export interface Purchase extends Pick<
  AppPayment,
  'unlisted' | 'paid' | 'refused' | 'thanks' | 'next' | 'inPlace'
> {
  /** What it costs, before a discount card. */
  price: Amount
  /** Pays with the channels of funding projects. */
  isidols?: boolean
  /** The payer begins without a channel, and chooses the card for one; else Alipay is marked. */
  unmarked?: boolean
  /** Where a discount card must be good for; without it none can be used. */
  ustype?: number
  /** The part of the sum that a channel costs on top. */
  feeRatio?: (channel: PayChannel) => number
  /** Tells what is missing: gives its text, or false when the payer has read it already. */
  check?: (channel: PayChannel) => Missing | Promise<Missing>
  /** Builds the order; see `payInApp` for what it gives. */
  order: (choice: PayChoice) => Promise<OrderCharge | null | false>
  /** Hands the purchase over, and gives the page that takes the screenshot of a transfer. */
  transfer?: () => string
  /** Hands the purchase over, and gives the page that pays from the funds of a fan station. */
  station?: (choice: PayChoice) => string
}

declare module '@/platform/storage' {
  interface Stored {
    /** The discount card that goes along to a page that takes the payment. */
    vcard: OwnedCard | null
    /** What the funds of a station pay for. */
    stationpay: object
  }
}

/** The right to spend the money of a station. */
const SPEND = 'F003'

/**
 * The road from the choice of a channel to the payment, as every panel and checkout page takes it:
 *
 *     const { channel, total, busy, pay } = usePayment(() => ({ price: price.value, order }))
 *     <PayChannels v-model="channel" isnew />
 *     <button :disabled="busy" @click="pay">确认支付</button>
 */
export function usePayment(purchase: () => Purchase) {
  const configSrv = useConfigSrv()
  const squareSrv = useSquareSrv()
  const userSrv = useUserSrv()
  const { busy, run } = useBusy()
  const { close } = useOwnPopup()
  const from = usePage()
  // Who began anew while a payment was still under way is not asked for it twice.
  if (isPaying()) useEvent('onOrderPaid', close)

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
  /** What is paid without the card. */
  const full = computed(() => addMoney(purchase().price, fee.value))

  /** A card is chosen for one payment, not for the next one. */
  const dropCard = () => squareSrv.initSet({ setCard: null })
  onScopeDispose(dropCard)
  if (unmarked) watch(channel, dropCard)

  /** The card goes along before the popup closes, since closing it forgets the card. */
  function handOver(page: string) {
    setStorage('vcard', card.value)
    close()
    from.open(page)
  }

  /** What was ordered here and not paid. It may have been paid since, on another phone. */
  let unpaid = ''
  async function isSettled() {
    const earlier = unpaid && (await orderDetail(unpaid))
    if (!earlier || !isPaid(earlier)) return false
    unpaid = ''
    close()
    showToast('该订单已支付，请勿重复付款')
    return true
  }

  const pay = () =>
    run(async () => {
      // The panel may be gone before the payment is over.
      const { check, order, transfer, station, ustype, ...told } = { ...purchase() }
      if (!channel.value) return showToast('请选择支付渠道哟!')
      // What is asked for may change the sum; only what was on the screen is paid.
      const payable = total.value
      const problem = await check?.(channel.value)
      if (problem === false) return
      if (typeof problem === 'string') return showToast(problem)

      const { id: paytype, channel: code } = channel.value
      const choice: PayChoice = { paytype, channel: code, payable }
      if (ustype) choice.vcardid = card.value?.id ?? 0
      if (code === 'transfer' && transfer) return handOver(transfer())
      if (code === 'prjpay' && station) {
        if (userSrv.hasRight(SPEND, '您并无提现操作权限,无法进行购买.')) handOver(station(choice))
        return
      }
      if (!/alipay|wx/.test(code)) return showToast('支付渠道对接中...')
      await payInApp({
        ...told,
        channel: code,
        from,
        async order() {
          if (await isSettled()) return false
          const reply = await order(choice)
          if (reply) unpaid = reply.ordersn
          return reply
        },
        paid() {
          unpaid = ''
          told.paid?.()
        },
        close,
        // Fees and postage stand in the configuration.
        refused: () =>
          Promise.all([
            told.refused?.(),
            configSrv.loadConfig({ anew: true }),
            ustype && squareSrv.checkCard(ustype),
            userSrv.recheckAddress(),
          ]),
      })
    })

  return { channel, due, fee, total, full, card, busy, pay }
}
