import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import { getToken } from '@/libs/core'
import { useEvent } from '@/platform/events'
import { onShow, usePage } from '@/platform/pages'
import { useUserSrv } from '@/state/userSrv'
import type { Cart, Prices } from './cart'

/**
 * A cart as its page shows it: with what each entry costs now, and without those that can't be ordered any
 * more. It follows the stored cart, which an order begun on another page changes as well.
 */
export function useCart<Entry extends object>(cart: Cart<Entry>, size: () => number) {
  type Row = Entry & { isSelect: boolean }

  const { inFront } = usePage()
  const userSrv = useUserSrv()
  const rows = ref([]) as Ref<Row[]>
  const state = ref<'loading' | 'failed' | 'ready'>('loading')
  const selected = computed(() => rows.value.filter(({ isSelect }) => isSelect))
  /** What the payment is about stays as it is while the cart changes. */
  const paying = shallowRef<Entry[]>([])

  let prices: Prices = {}
  /** The stored cart of which the rows are made. */
  let shown = ''

  async function refresh() {
    // The payment may go on over this page; what it needs stays where it is.
    if (!inFront()) return
    // The cart of somebody else is gone once it is known who this is.
    await userSrv.needUser()
    if (getToken() && !userSrv.mine.id) return void (state.value = 'failed')
    const entries = cart.entries()
    const wanted = JSON.stringify(entries)
    if (wanted === shown) return
    shown = wanted
    cart.endCheckout()
    // What an order has left in the cart has its prices already, and stands there at once.
    if (!entries.every((entry) => cart.keyOf(entry) in prices)) {
      state.value = 'loading'
      rows.value = []
      const found = await cart.findPrices(entries)
      if (wanted !== shown) return
      if (!found) {
        shown = ''
        state.value = 'failed'
        return
      }
      prices = found
    }
    rows.value = cart.priced(
      entries.map((entry) => ({ ...entry, isSelect: false })),
      prices,
    )
    state.value = 'ready'
  }

  /** Prices may have changed since; what is selected and typed stays. Gives whether the answer came. */
  async function reprice(): Promise<boolean> {
    const found = await cart.findPrices([...rows.value, ...paying.value])
    if (!found) return false
    prices = found
    rows.value = cart.priced(rows.value, found)
    return true
  }

  /** Takes what is selected to its payment. */
  function checkOut() {
    paying.value = selected.value.map((row) => ({ ...row }))
    cart.keepOthers(rows.value.filter(({ isSelect }) => !isSelect))
  }

  /** The order was refused. Gives whether what it is for can still be had; then it costs what it costs now. */
  async function refused(): Promise<boolean> {
    if (!(await reprice())) return true
    const found = cart.priced(paying.value, prices)
    const isComplete = found.length === paying.value.length
    if (isComplete) paying.value = found
    return isComplete
  }

  /** Stations pay other prices than fans. Who signs in on the way to the payment goes on with what they chose. */
  function priceAnew() {
    prices = {}
    if (state.value === 'ready') return void reprice()
    shown = ''
    void refresh()
  }

  cart.count()
  watch(size, refresh)
  onShow(refresh)
  useEvent('onUserOnline', priceAnew)

  return { cart, rows, state, refresh, reprice, selected, paying, checkOut, refused }
}

export type OpenCart<Entry extends object> = ReturnType<typeof useCart<Entry>>
