import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import { getToken, loadQuietly } from '@/libs/core'
import { useEvent } from '@/platform/events'
import { onShow, usePage } from '@/platform/pages'
import { useUserSrv } from '@/state/userSrv'
import type { Cart, Checked } from './cart'

/** An entry as the page of its cart shows it. */
export type CartRow<Entry> = Checked<Entry> & { isSelect: boolean }

/**
 * A cart as its page shows it: with what each entry costs now, and why it can't be ordered. It follows the
 * stored cart, which an order begun on another page changes as well.
 */
export function useCart<Entry extends object>(cart: Cart<Entry>, size: () => number) {
  const { inFront } = usePage()
  const userSrv = useUserSrv()
  const rows = ref([]) as Ref<CartRow<Entry>[]>
  const state = ref<'loading' | 'failed' | 'ready'>('loading')
  /** The words in which the service refused to look after the entries. */
  const refusal = ref<string>()
  /** What can be ordered as it stands. */
  const offered = computed(() =>
    state.value === 'ready' ? rows.value.filter(({ obstacle }) => !obstacle) : [],
  )
  const selected = computed(() => offered.value.filter(({ isSelect }) => isSelect))
  /** What the payment is about, also while the cart changes. */
  const paying = shallowRef<Checked<Entry>[]>([])

  /** The stored entries of which the rows are made. */
  let stored: string[] | undefined
  let refreshed = 0

  /** What has not changed in the stored cart stays as it is, with what was selected and typed. */
  function follow(entries: Entry[]) {
    const found = entries.map((entry) => JSON.stringify(entry))
    if (String(found) === String(stored)) return
    cart.endCheckout()
    const rowOf = (entry: Entry, index: number) =>
      rows.value[stored?.indexOf(found[index]!) ?? -1] ?? { ...entry, isSelect: false }
    rows.value = entries.map(rowOf)
    stored = found
  }

  async function refresh() {
    // The payment may go on over this page; what it needs stays where it is.
    if (!inFront()) return
    const mine = ++refreshed
    // The cart of somebody else is gone once it is known who this is.
    refusal.value = (await loadQuietly(() => userSrv.needUser())).refusal
    if (getToken() && !userSrv.mine.id) return void (state.value = 'failed')
    const entries = cart.entries()
    const known = new Set(state.value === 'ready' ? rows.value.map(cart.keyOf) : [])
    follow(entries)
    // What an order has left in the cart stands there at once.
    const isKnown = entries.every((entry) => known.has(cart.keyOf(entry)))
    state.value = isKnown ? 'ready' : 'loading'
    const isChecked = await check()
    if (mine === refreshed) state.value = isKnown || isChecked ? 'ready' : 'failed'
  }

  /** The world goes on; what is selected and typed stays. Gives whether the answer came. */
  async function check(): Promise<boolean> {
    const entries = [...rows.value, ...paying.value]
    if (!entries.length) return true
    const { found: update, ...heard } = await loadQuietly(() => cart.check(entries))
    refusal.value = heard.refusal
    if (!update) return false
    rows.value = rows.value.map((row) => {
      const found = update(row)
      return { ...found, isSelect: found.isSelect && !found.obstacle }
    })
    paying.value = paying.value.map(update)
    return true
  }

  /** Takes what is selected to its payment. */
  function checkOut() {
    paying.value = selected.value.map((row) => ({ ...row }))
    cart.keepOthers(rows.value.filter(({ isSelect }) => !isSelect))
  }

  /** The order was refused. Gives whether what it is for can still be had; then it costs what it costs now. */
  async function refused(): Promise<boolean> {
    await check()
    return !cart.obstaclesOf(paying.value).length
  }

  cart.count()
  watch(size, refresh)
  onShow(refresh)
  // Stations pay other prices than fans.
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
    refused,
  }
}

export type OpenCart<Entry extends object> = ReturnType<typeof useCart<Entry>>
