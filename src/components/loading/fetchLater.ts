import { defineAsyncComponent, h, type Component } from 'vue'
import { BUSY, showToast } from '@/libs/core'
import { idle } from '@/platform/app'
import { reloadApp } from '@/platform/browser'
import LoadFailed from './LoadFailed.vue'

/** The browser asks for a part of the app once; only anew does it ask again. */
export const fetchAgain = () => reloadApp().catch(() => showToast(BUSY))

/** A piece whose code is fetched when it is first drawn. When that does not arrive, its place says so. */
export const fetchLater = <Piece extends Component>(
  load: () => Promise<{ default: Piece }>,
  loadingComponent?: Component,
) =>
  defineAsyncComponent({
    loader: load,
    loadingComponent,
    errorComponent: () => h(LoadFailed, { onRetry: fetchAgain }),
  })

const Loading = () => h('p', { class: 'card', role: 'status' }, '加载中...')

/**
 * A piece that only a tap needs. It is fetched once the page in front is there and nothing else is on its way,
 * so that it opens at once.
 */
export function fetchAhead<Piece extends Component>(load: () => Promise<{ default: Piece }>) {
  const piece = fetchLater(load, Loading)
  // From then on Vue draws it without waiting.
  const { __asyncLoader: fetch } = piece as unknown as { __asyncLoader: () => Promise<Piece> }
  idle(3000)
    .then(fetch)
    .catch(() => {})
  return piece
}
