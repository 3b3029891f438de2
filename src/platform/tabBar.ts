import { shallowReactive } from 'vue'
import { tabs, type Tab } from '@/routes'

/** The tab bar as it stands now: its icons can come from the service. */
export const tabBar: Tab[] = shallowReactive(tabs.map((tab) => ({ ...tab })))

export function setTabIcon(index: number, icon: string, selectedIcon: string) {
  const tab = tabBar[index]
  if (tab) tabBar[index] = { ...tab, icon, selectedIcon }
}
