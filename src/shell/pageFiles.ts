import type { Component } from 'vue'
import { preloadFont, preloadPicture } from '@/platform/browser'
import HomePage from '@/pages/index/index.vue'
import StartPage from '@/pages/start.vue'
import { routes, tabs } from '@/routes'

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

/** A page, the element around it, and what opens it to those it is for. */
async function load(path: string) {
  const { refresh, needs } = routes[path]!
  const [content, around, admission] = await Promise.all([
    fetchPage(path),
    refresh ? import('./PullRefresh.vue') : { default: 'div' },
    needs && import('./Admission.vue'),
  ])
  return { content: content.default, around: around.default, admission: admission?.default }
}

const early = new Map<string, ReturnType<typeof load>>()

/** Loads the page that the app starts with before its frame is there. */
export function loadEarly(path: string) {
  const page = load(path)
  early.set(path, page)
  return page
}

export function loadPage(path: string) {
  const page = early.get(path) ?? load(path)
  early.delete(path)
  return page
}

/**
 * Fetches ahead the pages that come next for most people, and what must show when nothing can be
 * fetched any more.
 */
export function prefetchPages() {
  const next = ['pages/request-failed', ...tabs.map((tab) => tab.path), 'pages/signin/login']
  // Its styles come with them.
  void Promise.allSettled(next.map(fetchPage)).then(() => preloadFont('vant-icon'))
  void import('@/components/texts/richText').catch(() => {})
  for (const name of ['failed', 'noNetwork', 'error', 'DefaultAvatar']) {
    preloadPicture(`/static/image/null/${name}.png`)
  }
}
