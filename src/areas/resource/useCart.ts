import { computed, ref, watch } from 'vue'
import { loadPrices, type ResourcePrices } from '@/areas/order/resourceOrderService'
import { useEvent } from '@/platform/events'
import { onShow, usePage } from '@/platform/pages'
import { cancelCheckout, cartAmount } from './checkout'
import { useResSrv, type ResourceCartEntry } from './resSrv'

/**
 * The cart as its page shows it: with what each placement costs now, and without those that can't be
 * ordered any more. It follows the stored cart, which an order begun on another page changes as well.
 */
export function useCart() {
  const resSrv = useResSrv()
  const { inFront } = usePage()
  const rows = ref<(ResourceCartEntry & { isSelect: boolean })[]>([])
  const state = ref<'loading' | 'failed' | 'ready'>('loading')
  const selected = computed(() => rows.value.filter(({ isSelect }) => isSelect))

  let prices: ResourcePrices = {}
  /** The stored cart of which the rows are made. */
  let shown = ''

  /** With their prices, and without those that can't be ordered any more. */
  const priced = <Entry extends ResourceCartEntry>(entries: Entry[]) =>
    entries
      .map((entry) => ({ ...entry, price: Number(prices[entry.id] ?? -1) }))
      .filter(({ price }) => price !== -1)

  async function refresh() {
    // The payment may go on over this page; what it needs stays where it is.
    if (!inFront()) return
    const cart = resSrv.getEntries()
    const wanted = JSON.stringify(cart)
    if (wanted === shown) return
    shown = wanted
    cancelCheckout()
    // What an order has left in the cart has its prices already, and stands there at once.
    if (!cart.every(({ id }) => id in prices)) {
      state.value = 'loading'
      rows.value = []
      const found = await loadPrices({ resourceids: cart.map(({ id }) => id).join(',') })
      if (wanted !== shown) return
      if (!found) {
        shown = ''
        state.value = 'failed'
        return
      }
      prices = found
    }
    rows.value = priced(cart.map((entry) => ({ ...entry, isSelect: false })))
    state.value = 'ready'
  }

  /** Prices may have changed since; what is selected and typed stays. */
  async function reprice() {
    const found = await loadPrices({ resourceids: rows.value.map(({ id }) => id).join(',') })
    if (!found) return
    prices = found
    rows.value = priced(rows.value)
  }

  /** Stations pay other prices than fans. */
  function priceAnew() {
    shown = ''
    prices = {}
    void refresh()
  }

  resSrv.getCart()
  watch(() => resSrv.cart, refresh)
  onShow(refresh)
  useEvent('onUserOnline', priceAnew)

  return {
    rows,
    state,
    refresh,
    reprice,
    selected,
    total: computed(() => cartAmount(selected.value)),
  }
}
