import type { Component } from 'vue'
import type { BoxIcons } from '@/state/configSrv'

/** A tab of a box. It belongs to the area whose records it shows. */
export interface Pane {
  name: string
  component: Component
  props?: Record<string, unknown>
  /** Hidden on iOS while the service's `ioscheck` is on. */
  isCharity?: boolean
  /** Name of the service's switch for this tab. A tab without one is always shown. */
  key?: string
}

/** A content box of the home tab, below the links. */
export interface Box {
  title: string
  icon: string
  /** Returns icon and title from the service, which replace the defaults. */
  head: (icons: BoxIcons) => { ads?: string; name?: string } | undefined
  /** Name of the service's switch for this box. A box without one is always shown. */
  key?: string
  /** Field of the home data. The box is hidden if this field has no rows. */
  needs?: string
  /** Page that the title opens. Such a box has a single pane and no tabs. */
  page?: string
  panes: readonly Pane[]
}
