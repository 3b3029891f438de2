import type { Component } from 'vue'
import type { BoxIcons } from '@/state/configSrv'

/** A pane of a box, which belongs to the area whose records it shows. */
export interface Pane {
  name: string
  component: Component
  props?: Record<string, unknown>
  /** Left out on iPhones while the service says so. */
  isCharity?: boolean
  /** The switch without which it is left out. */
  key?: string
}

/** What the home tab tells below its links. */
export interface Box {
  title: string
  icon: string
  /** What the service has in their place. */
  head: (icons: BoxIcons) => { ads?: string; name?: string } | undefined
  /** The switch of the service; a box without one always shows. */
  key?: string
  /** The field of the home data that has to have rows. */
  needs?: string
  /** The page behind the title. Such a box has one pane, without a tab. */
  page?: string
  panes: readonly Pane[]
}
