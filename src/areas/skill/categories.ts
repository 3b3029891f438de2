import { computed } from 'vue'
import { choicesOf } from '@/libs/numberedLists'
import { useConfigSrv } from '@/state/configSrv'

/** Asks for services or tasks of every category. */
export const ALL = ' ' as const

/** The categories of services and tasks: `nameOf` gives the name for a number, `categories` those to choose from. */
export function useCategories() {
  const configSrv = useConfigSrv()
  if (!configSrv.skill.tags) void configSrv.loadConfig()

  const nameOf = (ostype: number) => configSrv.skill.tags?.[ostype] ?? ''
  // Number 0 stands for none.
  const categories = computed(() => choicesOf(configSrv.skill.tags).filter(({ id }) => id))
  return { nameOf, categories }
}
