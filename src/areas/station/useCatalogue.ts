import { computed } from 'vue'
import { onShow } from '@/platform/pages'
import { useConfigSrv } from '@/state/configSrv'

/** The roles and rights that the head of a station can give, loaded where they are first needed. */
export function useCatalogue() {
  const configSrv = useConfigSrv()
  onShow(() => void (configSrv.access?.roler || configSrv.loadSite()))
  return {
    /** Rights in their groups. */
    groups: computed(() => configSrv.access?.access ?? []),
    roles: computed(() => configSrv.access?.roler ?? []),
    nameOfRole: (role: number) => configSrv.access?.roler[role] ?? '',
  }
}
