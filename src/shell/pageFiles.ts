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

const fetchPage = (path: string) => files[`../${path}.vue`]!()

export const loadPage = async (path: string): Promise<Component> => (await fetchPage(path)).default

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
    fetchPage(path).catch(() => {})
  }
  for (const name of ['failed', 'noNetwork', 'error']) keepPicture(`/static/image/null/${name}.png`)
}
