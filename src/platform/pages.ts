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
    /** How many pages lie under it. */
    readonly depth: number,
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

  /** Tells every listener; one that fails holds up neither the others nor the change of pages. */
  tell<Name extends keyof PageEvents>(name: Name, ...args: Parameters<PageEvents[Name]>) {
    const heard = [...(this.listeners.get(name) ?? [])]
    return Promise.all(heard.map(async (listener) => listener(...(args as never[]))))
  }
}

export const isTab = (path: string) => tabs.some((tab) => tab.path === path)

/** Pages by their depth. After a reload those under the one in front are there, but not drawn yet. */
const stack = shallowReactive<Page[]>([])
let nextId = 1

export const topPage = computed(() => stack.at(-1))

/** Every page that is drawn: what has been in front and is not closed. */
export const livePages = shallowReactive(new Set<Page>())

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

function create({ path, query }: Address, depth: number, animated: Slide = false): Page {
  const kept = isTab(path) && [...livePages].find((page) => page.path === path)
  return kept || new Page(nextId++, path, query, depth, animated)
}

/** Runs a change of the stack and tells the pages in front before and after it. */
function change(edit: () => void) {
  const before = topPage.value
  edit()
  const after = topPage.value!
  livePages.add(after)
  if (before === after) return
  if (before && !before.closed) void before.tell('hide')
  void after.tell('show')
}

function close(page: Page) {
  page.closed = true
  livePages.delete(page)
  void page.tell('unload')
}

/** Closes the pages from a depth on. Tab pages only leave the stack. */
function closeFrom(depth: number) {
  for (const page of stack.splice(depth).reverse()) if (!isTab(page.path)) close(page)
}

/** Puts a page at a depth, in the place of what was there and above. */
function put(address: Address, depth: number, animated?: Slide) {
  change(() => {
    closeFrom(depth)
    stack.push(create(address, depth, animated))
  })
}

/* The browser's history. Going back in it takes a moment, so its changes wait for one another. */

let steps: Promise<void> = Promise.resolve()
let arrived: (() => void) | undefined

/** The entry of the page in front. It keeps the way back as well, for a reload. */
function entry() {
  const urls = stack.map((page) => page.url)
  return [urls, '', `#${urls.at(-1)}`] as const
}

/** Does the next step with the entry of the page that is in front now. */
function inHistory(step: (...page: ReturnType<typeof entry>) => void | Promise<void>) {
  const page = entry()
  const next = () => step(...page)
  // A browser refuses too many changes in a short time; those after it must still be tried.
  steps = steps.then(next, next)
}

/** How long going back may take. A browser that has dropped its oldest entries stays where it is. */
const LONGEST = 3000

/** Goes back so many entries and writes the page in front there. */
function settle(back: number) {
  inHistory(async (...page) => {
    if (back) {
      await new Promise<void>((resolve) => {
        arrived = resolve
        setTimeout(resolve, LONGEST)
        history.go(Math.max(-back, 1 - history.length))
      })
      arrived = undefined
    }
    history.replaceState(...page)
  })
}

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
  put(address, stack.length, animated)
  inHistory((...page) => history.pushState(...page))
  return true
}

/** Opens a page in the place of the one in front. */
export function replacePage(path: string, query?: Record<string, unknown>): boolean {
  const address = parsePageUrl(query ? pageUrl(path, query) : path)
  if (!address) return false
  if (isTab(address.path)) return switchTab(address.path)
  put(address, stack.length - 1)
  settle(0)
  return true
}

/** Brings a tab to the front and closes every page that is no tab. */
export function switchTab(path: string): boolean {
  const address = parsePageUrl(path)
  if (!address || !isTab(address.path)) return false
  const back = stack.length - 1
  put(address, 0)
  settle(back)
  return true
}

/** Closes everything, tabs included, and opens one page. */
export function relaunch(path: string): boolean {
  const address = parsePageUrl(path)
  if (!address) return false
  const back = stack.length - 1
  change(() => {
    closeFrom(0)
    livePages.forEach(close)
    stack.push(create(address, 0))
  })
  settle(back)
  return true
}

/** Goes back so many pages, at most to the first; false where there is none to go back to. */
export function goBack(pages = 1): boolean {
  const back = Math.min(pages, stack.length - 1)
  if (back < 1) return false
  change(() => closeFrom(stack.length - back))
  settle(back)
  return true
}

/** Brings the stack to where the history stands: what lies above closes, what is missing opens anew. */
function follow(urls: string[]) {
  change(() => {
    closeFrom(urls.length)
    for (const url of urls.slice(stack.length)) {
      stack.push(create(parsePageUrl(url) ?? parsePageUrl(ENTRY)!, stack.length))
    }
  })
}

/** An address typed by hand, or a link: the browser has made a new entry for it. */
function followLink() {
  const address = parsePageUrl(location.hash)
  if (!address) return history.back()
  const before = stack.length
  const depth = isTab(address.path) ? 0 : before
  put(address, depth)
  settle(before - depth)
}

/** The addresses up to the page of a history entry; none in an entry that the app did not write. */
const written = (state: unknown) => (Array.isArray(state) ? (state as string[]) : undefined)

/** Follows the browser's own buttons and addresses typed by hand, and opens the first page. */
export function startPages() {
  addEventListener('popstate', ({ state }: PopStateEvent) => {
    const urls = written(state)
    if (arrived) arrived()
    else if (urls) follow(urls)
    else followLink()
  })
  follow(written(history.state) ?? [location.hash])
  settle(0)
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
