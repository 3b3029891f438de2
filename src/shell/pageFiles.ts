import type { Component } from 'vue'
import { preloadFont, preloadPicture } from '@/platform/browser'
import HomePage from '@/pages/index/index.vue'
import StartPage from '@/pages/start.vue'
import { routes, tabs } from '@/routes'

type PageFile = { default: Component }

/** Pages are loaded when they open, except for the first two, which are part of the app's main bundle. */
const files: Record<string, () => Promise<PageFile>> = {
  '../pages/index/index.vue': async () => ({ default: HomePage }),
  '../pages/start.vue': async () => ({ default: StartPage }),
  ...import.meta.glob<PageFile>(['../pages/**/*.vue', '!../pages/{index/index,start}.vue']),
}

/** Adds a page that is not part of the app, such as the overview of all components. */
export function addPage(path: string, load: () => Promise<PageFile>) {
  files[`../${path}.vue`] = load
}

const fetchPage = (path: string) => files[`../${path}.vue`]!()

/** Loads a page, the element around it and the component that checks who may see it. */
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

/** Starts loading the first page of the app before its frame is rendered. */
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

/** Loads in advance the pages that most users open next, and everything needed to show errors while offline. */
export function prefetchPages() {
  const next = ['pages/request-failed', ...tabs.map((tab) => tab.path), 'pages/signin/login']
  // The styles for the icon font are loaded with these pages.
  void Promise.allSettled(next.map(fetchPage)).then(() => preloadFont('vant-icon'))
  void import('@/components/texts/richText').catch(() => {})
  for (const name of ['failed', 'noNetwork', 'error', 'DefaultAvatar']) {
    preloadPicture(`/static/image/null/${name}.png`)
  }
}
