import { defineAsyncComponent, h, shallowRef, type Component } from 'vue'
import { whenIdle } from '@/platform/app'
import { retryUntilDone } from '@/platform/code'
import PartFailed from './PartFailed.vue'

/**
 * A piece whose code is fetched when it is first drawn. When that does not arrive, its place says so, and it is
 * asked for again by whoever wants to, or opens that place anew.
 */
export function fetchLater<Piece extends Component>(
  load: () => Promise<{ default: Piece }>,
  loadingComponent?: Component,
) {
  const failure = shallowRef<{ error: Error; retry: () => void }>()
  function ask() {
    const { retry } = failure.value ?? {}
    failure.value = undefined
    retry?.()
  }
  const Waiting = {
    setup() {
      ask()
      return () =>
        failure.value
          ? h(PartFailed, { class: 'card', error: failure.value.error, onRetry: ask })
          : loadingComponent && h(loadingComponent)
    },
  }
  return defineAsyncComponent({
    loader: load,
    loadingComponent: Waiting,
    onError: (error, retry) => void (failure.value = { error, retry }),
  })
}

const Loading = () => h('p', { class: 'card', role: 'status' }, '加载中...')

/**
 * A piece that only a tap needs. It is fetched once the page in front is there and nothing else is on its way,
 * so that it opens at once.
 */
export function fetchAhead<Piece extends Component>(load: () => Promise<{ default: Piece }>) {
  const piece = fetchLater(load, Loading)
  // From then on Vue draws it without waiting.
  const { __asyncLoader: fetch } = piece as unknown as { __asyncLoader: () => Promise<Piece> }
  void whenIdle(3000)
    .then(() => retryUntilDone(load))
    .then(fetch)
  return piece
}
