import type { Component } from 'vue'
import { keepPicture } from '@/platform/browser'
import { tabs } from '@/routes'

/** Every page is a chunk of its own, named by its route path. */
const files = import.meta.glob<{ default: Component }>('../pages/**/*.vue')

/** Adds a page that is not part of the app, such as the one that shows all pieces. */
export function addPage(path: string, load: () => Promise<{ default: Component }>) {
  files[`../${path}.vue`] = load
}

const file = (path: string) => files[`../${path}.vue`]

/** The component of a page; nothing while the page is not built yet. */
export async function loadPage(path: string): Promise<Component | undefined> {
  return (await file(path)?.())?.default
}

/**
 * Fetches ahead the pages that come next for most people, and what must show when nothing can be
 * fetched any more.
 */
export function prefetchPages() {
  for (const path of [
    'pages/request-failed',
    ...tabs.map((tab) => tab.path),
    'pages/signin/login',
  ]) {
    file(path)?.().catch(() => {})
  }
  for (const name of ['failed', 'noNetwork', 'error']) keepPicture(`/static/image/null/${name}.png`)
}
