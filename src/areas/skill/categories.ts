import { computed } from 'vue'
import { choicesOf } from '@/libs/numberedLists'
import { useConfigSrv } from '@/state/configSrv'

/** Value of the category filter for all services or tasks. */
export const ALL = ' ' as const

/**
 * Provides the categories of services and tasks. `nameOf` returns the name of a category id, and `categories` contains
 * those that users can choose. `names` has their names by id, for a `<ChoiceField>`.
 */
export function useCategories() {
  const configSrv = useConfigSrv()
  if (!configSrv.skill.tags) void configSrv.loadConfig()

  const nameOf = (ostype: number) => configSrv.skill.tags?.[ostype] ?? ''
  // Id 0 means "none".
  const names = computed(() => ['', ...(configSrv.skill.tags?.slice(1) ?? [])])
  const categories = computed(() => choicesOf(names.value))
  return { nameOf, names, categories }
}
