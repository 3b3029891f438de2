import { defineAsyncComponent, h, type Component } from 'vue'
import { BUSY, showToast } from '@/libs/core'
import { reloadApp } from '@/platform/browser'
import LoadFailed from './LoadFailed.vue'

/** The browser asks for a part of the app once; only anew does it ask again. */
export const fetchAgain = () => reloadApp().catch(() => showToast(BUSY))

/** A piece whose code is fetched when it is first drawn. When that does not arrive, its place says so. */
export const fetchLater = <Piece extends Component>(load: () => Promise<{ default: Piece }>) =>
  defineAsyncComponent({
    loader: load,
    errorComponent: () => h(LoadFailed, { onRetry: fetchAgain }),
  })
