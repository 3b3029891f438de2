import { computed } from 'vue'
import { onShow } from '@/platform/pages'
import { useConfigSrv } from '@/state/configSrv'

/** Roles and rights that the head of a station can grant. They load when a page first needs them. */
export function useStationRoles() {
  const configSrv = useConfigSrv()
  onShow(() => void (configSrv.access?.roler || configSrv.loadSite()))
  return {
    /** Rights by group. */
    groups: computed(() => configSrv.access?.access ?? []),
    roles: computed(() => configSrv.access?.roler ?? []),
    nameOfRole: (role: number) => configSrv.access?.roler[role] ?? '',
  }
}
