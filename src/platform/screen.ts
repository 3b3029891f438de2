import { Transition } from 'vue'

/** Sizes of the app's window in pixels. On a wide screen the app is a column in its middle. */
export interface WindowSize {
  width: number
  height: number
  /** Height of the phone's own bar above, which the app draws under. */
  statusBar: number
  /** What the phone keeps clear at the bottom edge. */
  bottomInset: number
}

function inset(name: string): number {
  return parseFloat(getComputedStyle(document.documentElement).getPropertyValue(name)) || 0
}

export function windowSize(): WindowSize {
  const frame = document.getElementById('app')
  return {
    width: frame?.clientWidth || innerWidth,
    height: frame?.clientHeight || innerHeight,
    statusBar: inset('--inset-top'),
    bottomInset: inset('--inset-bottom'),
  }
}

export function leaveFullScreen() {
  if (document.fullscreenElement) void document.exitFullscreen()
}

/** Calls when an element has got another size, until the returned function is called. */
export function watchSize(element: HTMLElement, changed: () => void): () => void {
  const size = () => `${element.clientWidth} ${element.clientHeight}`
  let before = size()
  const observer = new ResizeObserver(() => {
    if (size() === before) return
    before = size()
    changed()
  })
  observer.observe(element)
  return () => observer.disconnect()
}

/** Keeps the pages above the keyboard, also on phones that lay it over them. */
export function followKeyboard() {
  const view = window.visualViewport
  view?.addEventListener('resize', () => {
    // Who zooms in sees less as well, and keeps the keyboard.
    const covered = Math.max(Math.round(innerHeight - view.height * view.scale), 0)
    document.documentElement.style.setProperty('--keyboard', `${covered}px`)
  })
}

export const allowsMotion = () => !matchMedia('(prefers-reduced-motion: reduce)').matches

/** Who asks the phone for less motion gets none from any transition, Vant's included. */
export function reduceMotion() {
  const { css } = Transition.props as { css: { default: unknown } }
  css.default = allowsMotion
}
