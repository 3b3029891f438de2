import { shallowReactive } from 'vue'
import { tabs, type Tab } from '@/routes'

/** Tabs with their current icons, which the service can replace. */
export const tabBar: Tab[] = shallowReactive(tabs.map((tab) => ({ ...tab })))

export function setTabIcon(index: number, icon: string, selectedIcon: string) {
  const tab = tabBar[index]
  if (tab) tabBar[index] = { ...tab, icon, selectedIcon }
}
