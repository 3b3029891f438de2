import { defineAsyncComponent, h, onBeforeUnmount, shallowRef, type Component } from 'vue'
import { whenIdle } from '@/platform/app'
import { retryUntilDone } from '@/platform/code'
import { blockTapsBriefly } from '@/platform/pages'
import PartFailed from './PartFailed.vue'

/**
 * Returns a component whose code is loaded when it is first rendered. If that fails, an error with a retry button takes
 * its place. Rendering the component again also retries.
 */
export function lazyComponent<Piece extends Component>(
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

const Loading = {
  setup() {
    // The content may show a button where the user has just tapped and is still tapping.
    onBeforeUnmount(blockTapsBriefly)
    return () => h('p', { class: 'card', role: 'status' }, '加载中...')
  },
}

/**
 * Returns a component that is only needed after a tap. Its code is loaded in advance, once the current page is ready
 * and no other request is running, so that it opens at once.
 */
export function preloadedComponent<Piece extends Component>(
  load: () => Promise<{ default: Piece }>,
) {
  const piece = lazyComponent(load, Loading)
  // After this, Vue renders the component without a loading state.
  const { __asyncLoader: fetch } = piece as unknown as { __asyncLoader: () => Promise<Piece> }
  void whenIdle(3000)
    .then(() => retryUntilDone(load))
    .then(fetch)
  return piece
}
