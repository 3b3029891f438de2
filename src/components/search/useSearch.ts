import { ref, type Ref } from 'vue'
import { clone } from '@/libs/core'

/**
 * State of a search whose filter applies with the next search. Each search creates a new list, which loads itself
 * independently of the one before:
 *
 *     const { draft, applied, searchCount, search } = useSearch({ query: '' })
 *     <SearchBox v-model="draft.query" @do-search="search" />
 *     <RefreshList :key="searchCount" :args="applied" … />
 */
export function useSearch<Filter extends { query: string }>(first: Filter) {
  /** `draft` is the filter being edited, `applied` the one of the last search. */
  const draft = ref(first) as Ref<Filter>
  const applied = ref(clone(first)) as Ref<Filter>
  const searchCount = ref(0)

  return {
    draft,
    applied,
    searchCount,
    search() {
      applied.value = clone(draft.value)
      searchCount.value++
    },
    /** Discards filter changes since the last search, but keeps the typed text. A reset may have emptied the field. */
    discardChanges() {
      draft.value = { ...clone(applied.value), query: draft.value.query || applied.value.query }
    },
  }
}
