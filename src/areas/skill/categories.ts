import { computed } from 'vue'
import { useConfigSrv } from '@/state/configSrv'

/** Asks for services or tasks of every category. */
export const ALL = ' ' as const

/** The categories of services and tasks: `nameOf` gives the name for a number, `categories` those to choose from. */
export function useCategories() {
  const configSrv = useConfigSrv()
  if (!configSrv.skill.tags) void configSrv.loadConfig()

  const nameOf = (ostype: number) => configSrv.skill.tags?.[ostype] ?? ''
  // The first one stands for none.
  const categories = computed(() =>
    (configSrv.skill.tags ?? []).map((name, id) => ({ id, name })).slice(1),
  )
  return { nameOf, categories }
}
