import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import { useRestored } from '@/components/useRestored'
import { getToken, loadQuietly } from '@/libs/core'
import { useEvent } from '@/platform/events'
import { onShow, usePage } from '@/platform/pages'
import { useUserSrv } from '@/state/userSrv'
import type { Cart, Checked } from './cart'

/** An entry with its selection on the cart page. */
export type CartRow<Entry> = Checked<Entry> & { isSelect: boolean }

/**
 * The state of a cart page: the entries with their current prices and the reasons why some can't be ordered. Follows
 * the stored cart, because orders on other pages change it, too.
 */
export function useCart<Entry extends object>(cart: Cart<Entry>, size: () => number) {
  const { inFront } = usePage()
  const userSrv = useUserSrv()
  // The phone may close the app while the user pays in another one. A remark must not be missing in the next order.
  const rows = useRestored('rows', ref([]) as Ref<CartRow<Entry>[]>)
  rows.value.forEach((row) => (row.isSelect = false))
  const state = ref<'loading' | 'failed' | 'ready'>('loading')
  /** Reason why the service refused to check the entries. */
  const refusal = ref<string>()
  /** Entries that can be ordered. */
  const offered = computed(() =>
    state.value === 'ready' ? rows.value.filter(({ obstacle }) => !obstacle) : [],
  )
  const selected = computed(() => offered.value.filter(({ isSelect }) => isSelect))
  /** The entries that are being paid for. Changes of the cart don't affect them. */
  const paying = shallowRef<Checked<Entry>[]>([])

  /** The stored entries, as JSON, from which the rows were made. */
  const stored = useRestored('stored', shallowRef<string[]>())
  let refreshed = 0

  /** Rebuilds the rows from the stored entries. Rows of unchanged entries keep their selection and remark. */
  function follow(entries: Entry[]) {
    const current = entries.map((entry) => JSON.stringify(entry))
    if (String(current) === String(stored.value)) return
    cart.endCheckout()
    const rowOf = (entry: Entry, index: number) =>
      rows.value[stored.value?.indexOf(current[index]!) ?? -1] ?? { ...entry, isSelect: false }
    rows.value = entries.map(rowOf)
    stored.value = current
  }

  async function refresh() {
    // The page in front may be taking the payment. It still needs the stored checkout, which this would clear.
    if (!inFront()) return
    const mine = ++refreshed
    // Identify the user first: this removes a cart that belongs to another user.
    refusal.value = (await loadQuietly(() => userSrv.needUser())).refusal
    if (getToken() && !userSrv.mine.id) return void (state.value = 'failed')
    const entries = cart.entries()
    const known = new Set(state.value === 'ready' ? rows.value.map(cart.keyOf) : [])
    follow(entries)
    // After an order, the remaining entries are known already, so show them at once.
    const isKnown = entries.every((entry) => known.has(cart.keyOf(entry)))
    state.value = isKnown ? 'ready' : 'loading'
    const isChecked = await check()
    if (mine === refreshed) state.value = isKnown || isChecked ? 'ready' : 'failed'
  }

  /**
   * Removes entries that were paid for elsewhere, and updates the prices and the availability of the others. Keeps
   * remarks, and the selection of available entries. Returns whether the service responded.
   */
  async function check(): Promise<boolean> {
    await cart.removePaid()
    follow(cart.entries())
    const entries = [...rows.value, ...paying.value]
    if (!entries.length) return true
    const response = await loadQuietly(() => cart.check(entries))
    refusal.value = response.refusal
    const update = response.found
    if (!update) return false
    rows.value = rows.value.map((row) => {
      const updated = update(row)
      return { ...updated, isSelect: updated.isSelect && !updated.obstacle }
    })
    paying.value = paying.value.map(update)
    return true
  }

  /** Starts the payment of the selected entries. */
  function checkOut() {
    paying.value = selected.value.map((row) => ({ ...row }))
    cart.keepOthers(rows.value.filter(({ isSelect }) => !isSelect))
  }

  cart.count()
  watch(size, refresh)
  onShow(refresh)
  // Fan stations pay other prices than fans.
  useEvent('onUserOnline', refresh)

  return {
    cart,
    rows,
    state,
    refusal,
    refresh,
    check,
    offered,
    selected,
    paying,
    checkOut,
  }
}

export type OpenCart<Entry extends object> = ReturnType<typeof useCart<Entry>>
