import { Transition } from 'vue'

/** Size of the app's window in pixels. On a wide screen the app is a column in the middle. */
export interface WindowSize {
  width: number
  height: number
  /** Height of the area at the bottom edge that the phone reserves. */
  bottomInset: number
}

export function windowSize(): WindowSize {
  const frame = document.getElementById('app')
  const inset = getComputedStyle(document.documentElement).getPropertyValue('--inset-bottom')
  return {
    width: frame?.clientWidth || innerWidth,
    height: frame?.clientHeight || innerHeight,
    bottomInset: parseFloat(inset) || 0,
  }
}

/** Video on an iPhone, which has no other full screen than that of its own player. */
interface PhoneVideo extends HTMLVideoElement {
  webkitDisplayingFullscreen?: boolean
  webkitExitFullscreen?: () => void
}

export function leaveFullScreen() {
  if (document.fullscreenElement) return void document.exitFullscreen()
  for (const video of document.querySelectorAll<PhoneVideo>('video')) {
    if (video.webkitDisplayingFullscreen) video.webkitExitFullscreen?.()
  }
}

/** Reports each change of an element's size, until the returned function is called. */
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

/** Keeps pages above the keyboard, even on phones whose keyboard covers the window. */
export function followKeyboard() {
  const view = window.visualViewport
  view?.addEventListener('resize', () => {
    // Zooming in also reduces the visible height, but doesn't open a keyboard.
    const covered = Math.max(Math.round(innerHeight - view.height * view.scale), 0)
    document.documentElement.style.setProperty('--keyboard', `${covered}px`)
  })
}

export const allowsMotion = () => !matchMedia('(prefers-reduced-motion: reduce)').matches

/** Disables all transitions, including Vant's, for users who prefer reduced motion. */
export function reduceMotion() {
  const { css } = Transition.props as { css: { default: unknown } }
  css.default = allowsMotion
}
