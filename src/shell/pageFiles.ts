import type { Component } from 'vue'
import { keepPicture } from '@/platform/browser'
import HomePage from '@/pages/index/index.vue'
import StartPage from '@/pages/start.vue'
import { tabs } from '@/routes'

type PageFile = { default: Component }

/** Every page is fetched when it opens, but for the first two, which come with the app itself. */
const files: Record<string, () => Promise<PageFile>> = {
  '../pages/index/index.vue': async () => ({ default: HomePage }),
  '../pages/start.vue': async () => ({ default: StartPage }),
  ...import.meta.glob<PageFile>(['../pages/**/*.vue', '!../pages/{index/index,start}.vue']),
}

/** Adds a page that is not part of the app, such as the one that shows all pieces. */
export function addPage(path: string, load: () => Promise<PageFile>) {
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
