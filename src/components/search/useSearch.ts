import { ref, watch, type Ref } from 'vue'
import { clone } from '@/libs/core'

/**
 * A search with a filter that is composed first and counts from the next search on. Each search makes a
 * list of its own, which loads itself, whatever became of the one before:
 *
 *     const { wanted, found, searches, search } = useSearch({ query: '' })
 *     <SearchBox v-model="wanted.query" @do-search="search" />
 *     <RefreshList :key="searches" :args="found" … />
 */
export function useSearch<Filter extends { query: string }>(first: Filter) {
  /** What the person is choosing, and what was searched for last. */
  const wanted = ref(first) as Ref<Filter>
  const found = ref(clone(first)) as Ref<Filter>
  const searches = ref(0)
  /** What was typed before a reset, until that is confirmed. */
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
    /** What was chosen since the last search is forgotten. The words stay as they were typed. */
    giveUp() {
      wanted.value = { ...clone(found.value), query: wanted.value.query || words }
      words = ''
    },
  }
}
