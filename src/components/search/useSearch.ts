import { ref, watch, type Ref } from 'vue'
import { clone } from '@/libs/core'

/**
 * State of a search whose filter applies with the next search. Each search creates a new list, which loads itself
 * independently of the one before:
 *
 *     const { wanted, found, searches, search } = useSearch({ query: '' })
 *     <SearchBox v-model="wanted.query" @do-search="search" />
 *     <RefreshList :key="searches" :args="found" … />
 */
export function useSearch<Filter extends { query: string }>(first: Filter) {
  /** `wanted` is the filter being edited, `found` the one of the last search. */
  const wanted = ref(first) as Ref<Filter>
  const found = ref(clone(first)) as Ref<Filter>
  const searches = ref(0)
  /** The typed text before a reset. `giveUp` restores it if the user doesn't confirm the reset by a search. */
  let words = ''
  watch(wanted, (_, { query }) => void (words ||= query), { flush: 'sync' })

  return {
    wanted,
    found,
    searches,
    search() {
      words = ''
      found.value = clone(wanted.value)
      searches.value++
    },
    /** Discards filter changes since the last search, but keeps the typed text. */
    giveUp() {
      wanted.value = { ...clone(found.value), query: wanted.value.query || words }
      words = ''
    },
  }
}
