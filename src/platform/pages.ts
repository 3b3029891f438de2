import {
  computed,
  inject,
  onScopeDispose,
  shallowReactive,
  shallowRef,
  type InjectionKey,
} from 'vue'
import { DEFAULT_TITLE, ENTRY, routes, tabs, type Route } from '@/routes'

/**
 * The page stack. Pages stay alive under the ones above them; tab pages stay alive until the app
 * relaunches. The browser's history follows the stack: a page at depth n stands in history entry n.
 */

export type Query = Record<string, string>

/** What a page can listen for. */
interface PageEvents {
  load: (query: Query) => void
  show: () => void
  ready: () => void
  hide: () => void
  unload: () => void
  pullDownRefresh: () => void | Promise<unknown>
  reachBottom: () => void
  titleButton: () => void
}

/** Whether a page slides in: from the right, or `up` from the bottom. */
type Slide = boolean | 'up'

export class Page {
  readonly route: Route
  readonly title
  /** The page is gone; what it started must not act any more. */
  closed = false
  private listeners = new Map<keyof PageEvents, Set<(...args: never[]) => unknown>>()

  constructor(
    readonly id: number,
    readonly path: string,
    readonly query: Query,
    /** Place of the page in the browser's history. */
    public depth: number,
    readonly animated: Slide,
  ) {
    this.route = routes[path]!
    this.title = shallowRef(this.route.title ?? DEFAULT_TITLE)
  }

  get url() {
    return pageUrl(this.path, this.query)
  }

  on<Name extends keyof PageEvents>(name: Name, listener: PageEvents[Name]) {
    const set = this.listeners.get(name) ?? new Set()
    this.listeners.set(name, set.add(listener))
    return () => set.delete(listener)
  }

  tell<Name extends keyof PageEvents>(name: Name, ...args: Parameters<PageEvents[Name]>) {
    const heard = [...(this.listeners.get(name) ?? [])]
    return Promise.all(heard.map((listener) => listener(...(args as never[]))))
  }
}

const isTab = (path: string) => tabs.some((tab) => tab.path === path)

/** Tab pages opened so far; the one in front is the lowest page of the stack. */
const tabPages = shallowReactive(new Map<string, Page>())
const stack = shallowReactive<Page[]>([])
let nextId = 1

export const topPage = computed(() => stack.at(-1))

/** Every page that is alive, to be drawn. */
export const livePages = computed(() => [
  ...tabPages.values(),
  ...stack.filter((page) => !isTab(page.path)),
])

export function pageCount(): number {
  return stack.length
}

/** The address of a page: `/pages/idols/detail?id=7`. Values are encoded here and nowhere else. */
export function pageUrl(path: string, query: Record<string, unknown> = {}): string {
  const given = Object.entries(query).filter(([, value]) => value !== undefined && value !== null)
  const text = new URLSearchParams(given.map(([key, value]) => [key, String(value)])).toString()
  return `/${path.replace(/^\//, '')}${text && '?'}${text}`
}

interface Address {
  path: string
  query: Query
}

/** Reads `/pages/…?…`; nothing for an address that is no page of the app. */
export function parsePageUrl(url: string): Address | undefined {
  const [place = '', search = ''] = url.replace(/^#?\//, '').split(/\?(.*)/s)
  if (!Object.hasOwn(routes, place)) return undefined
  return { path: place, query: Object.fromEntries(new URLSearchParams(search)) }
}

function create({ path, query }: Address, depth: number, animated: Slide): Page {
  const kept = tabPages.get(path)
  if (kept) {
    kept.depth = depth
    return kept
  }
  const page = new Page(nextId++, path, query, depth, animated)
  if (isTab(path)) tabPages.set(path, page)
  return page
}

/** Runs a change of the stack and tells the pages in front before and after it. */
function change(edit: () => void) {
  const before = topPage.value
  edit()
  const after = topPage.value
  if (before === after) return
  if (before && !before.closed) void before.tell('hide')
  void after?.tell('show')
}

function close(page: Page) {
  page.closed = true
  void page.tell('unload')
}

/** Closes the pages above a depth. Tab pages only leave the stack. */
function closeAbove(depth: number) {
  while (stack.length && stack.at(-1)!.depth > depth) {
    const page = stack.pop()!
    if (!tabPages.has(page.path)) close(page)
  }
}

/* The browser's history is changed step by step, since going back in it takes a moment. */

let steps: Promise<void> = Promise.resolve()
let arrived: (() => void) | undefined

function inHistory(step: () => void | Promise<void>) {
  steps = steps.then(step)
}

function travel(distance: number): Promise<void> {
  if (!distance) return Promise.resolve()
  return new Promise((resolve) => {
    arrived = resolve
    history.go(distance)
  })
}

const entry = (page: Page) => [{ depth: page.depth }, '', `#${page.url}`] as const

interface OpenOptions {
  animated?: Slide
}

/** Opens a page on top of the one in front. A tab page is switched to instead. */
export function openPage(
  path: string,
  query?: Record<string, unknown>,
  { animated = true }: OpenOptions = {},
): boolean {
  const address = parsePageUrl(query ? pageUrl(path, query) : path)
  if (!address) return false
  if (isTab(address.path)) return switchTab(address.path)
  const page = create(address, (topPage.value?.depth ?? -1) + 1, animated)
  change(() => stack.push(page))
  inHistory(() => history.pushState(...entry(page)))
  return true
}

/** Opens a page in the place of the one in front. */
export function replacePage(path: string, query?: Record<string, unknown>): boolean {
  const address = parsePageUrl(query ? pageUrl(path, query) : path)
  if (!address) return false
  const depth = topPage.value?.depth ?? 0
  if (isTab(address.path)) return switchTab(address.path)
  const page = create(address, depth, false)
  change(() => {
    closeAbove(depth - 1)
    stack.push(page)
  })
  inHistory(() => history.replaceState(...entry(page)))
  return true
}

/** Brings a tab to the front and closes every page that is no tab. */
export function switchTab(path: string): boolean {
  const address = parsePageUrl(path)
  if (!address || !isTab(address.path)) return false
  const distance = -(topPage.value?.depth ?? 0)
  change(() => {
    closeAbove(-1)
    stack.push(create(address, 0, false))
  })
  const page = topPage.value!
  inHistory(async () => {
    await travel(distance)
    history.replaceState(...entry(page))
  })
  return true
}

/** Closes everything, tabs included, and opens one page. */
export function relaunch(path: string): boolean {
  if (!parsePageUrl(path)) return false
  const distance = -(topPage.value?.depth ?? 0)
  const tabsBefore = [...tabPages.values()]
  tabPages.clear()
  const page = create(parsePageUrl(path)!, 0, false)
  change(() => {
    closeAbove(-1)
    tabsBefore.filter((tab) => !tab.closed).forEach(close)
    stack.push(page)
  })
  inHistory(async () => {
    await travel(distance)
    history.replaceState(...entry(page))
  })
  return true
}

/**
 * Goes back so many pages; false where there is none to go back to. After a reload only the page in
 * front is alive: the one before it then opens anew from its address in the history.
 */
export function goBack(pages = 1): boolean {
  const top = topPage.value
  if (!top || top.depth === 0) return false
  const depth = Math.max(top.depth - pages, 0)
  const alive = stack.some((page) => page.depth === depth)
  if (alive) change(() => closeAbove(depth))
  inHistory(async () => {
    await travel(depth - top.depth)
    if (!alive) arrive(depth)
  })
  return true
}

/** Brings the stack to where the history stands: pages above it close, a missing one opens anew. */
function arrive(depth: number) {
  const address = parsePageUrl(location.hash) ?? parsePageUrl(ENTRY)!
  change(() => {
    closeAbove(depth)
    if (topPage.value?.depth !== depth) stack.push(create(address, depth, false))
  })
}

/** Follows the browser's own back button and addresses typed by hand, and opens the first page. */
export function startPages() {
  addEventListener('popstate', ({ state }: PopStateEvent) => {
    if (arrived) {
      const resume = arrived
      arrived = undefined
      resume()
      return
    }
    const depth = (state as { depth?: number } | null)?.depth
    if (depth !== undefined) return arrive(depth)
    // An address typed by hand, or a link: the browser has made a new entry for it.
    const next = (topPage.value?.depth ?? -1) + 1
    arrive(next)
    history.replaceState(...entry(topPage.value!))
    if (isTab(topPage.value!.path)) switchTab(topPage.value!.path)
  })
  const depth = (history.state as { depth?: number } | null)?.depth ?? 0
  arrive(depth)
  history.replaceState(...entry(topPage.value!))
}

/* What a page and the components on it use. */

export const PAGE: InjectionKey<Page> = Symbol('page')

/** The page that the calling component stands on. */
export function usePage() {
  const page = inject(PAGE)
  if (!page) throw new Error('usePage is for components on a page')
  return {
    query: page.query,
    page,
    setTitle: (title: string) => void (page.title.value = title),
    /** Whether the page is the one in front. */
    inFront: () => topPage.value === page,
  }
}

const hook =
  <Name extends keyof PageEvents>(name: Name) =>
  (listener: PageEvents[Name]) => {
    onScopeDispose(usePage().page.on(name, listener))
  }

/** Once, when the page is there. */
export const onLoad = hook('load')
/** Each time the page comes to the front: opened, uncovered, or the app itself back in front. */
export const onShow = hook('show')
/** Once, after the first picture of the page. */
export const onReady = hook('ready')
export const onHide = hook('hide')
/** The page is closed for good. */
export const onUnload = hook('unload')
/** Pulled down; the sign of loading stays until the returned promise settles. */
export const onPullDownRefresh = hook('pullDownRefresh')
export const onReachBottom = hook('reachBottom')
/** The button in the title bar was tapped. */
export const onTitleButton = hook('titleButton')
