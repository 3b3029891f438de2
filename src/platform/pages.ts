import {
  computed,
  inject,
  onScopeDispose,
  ref,
  shallowReactive,
  shallowRef,
  watch,
  type InjectionKey,
} from 'vue'
import { DEFAULT_TITLE, ENTRY, routes, tabs, type Route } from '@/routes'
import { OVER, settle, startHistory } from './entries'
import { allowsMotion } from './screen'

/**
 * The page stack. Pages stay alive under the ones above them; tab pages stay alive as long as
 * the app. The browser's history follows them.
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
  titleButton: () => void
}

type Listeners = Set<(...args: never[]) => unknown>

/** Whether a page slides in: from the right, or `up` from the bottom. */
type Slide = boolean | 'up'

export class Page {
  readonly route: Route
  readonly title
  /** The page is gone; what it started must not act any more. */
  closed = false
  private listeners = shallowReactive(new Map<keyof PageEvents, Listeners>())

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
    const set = this.listeners.get(name) ?? shallowReactive<Listeners>(new Set())
    this.listeners.set(name, set.add(listener))
    return () => set.delete(listener)
  }

  hears(name: keyof PageEvents) {
    return !!this.listeners.get(name)?.size
  }

  /** What stands on the page ends, and is drawn anew. */
  renew() {
    void this.tell('unload')
    this.title.value = this.route.title ?? DEFAULT_TITLE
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
  settlePages()
  if (before === after) return
  if (before && !before.closed) void before.tell('hide')
  void after.tell('show')
}

/**
 * Counts what has changed under the user's finger, such as a page that opened. A tap that was aimed at the earlier
 * content must not reach the new one, so each change shields the screen for a moment.
 */
export const screenChanges = ref(0)
export const shieldTaps = () => void screenChanges.value++

function close(page: Page) {
  screenChanges.value++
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

/* What lies over the pages: popups, sheets, pictures. Going back closes it first. */

interface Layer {
  /** Without one it lies over the whole app. */
  page?: Page
  close: () => void
  /** It only holds up who goes back: nothing is there to be tapped. */
  unseen?: boolean
}

/** The one on top last. */
const layers = shallowReactive(new Set<Layer>())
const layersInFront = () => [...layers].filter(({ page }) => !page || page === topPage.value)
const topLayer = () => layersInFront().at(-1)

/** Puts something on top, until the returned function is called. */
export function addLayer(layer: Layer): () => void {
  const turn = () => {
    if (!layer.unseen) screenChanges.value++
    settlePages()
  }
  layers.add(layer)
  turn()
  return () => {
    layers.delete(layer)
    turn()
  }
}

/**
 * Something lies over the page of the calling component while `open` says so: going back closes it, and
 * not the page. What does not let itself be closed stays, and so does its page.
 */
export function useLayer(open: () => boolean, close: () => void, { unseen = false } = {}) {
  const page = inject(PAGE, undefined)
  watch(open, (shown, _, onCleanup) => shown && onCleanup(addLayer({ page, close, unseen })), {
    immediate: true,
  })
}

/** Brings the browser's history to where the pages are. */
const settlePages = () =>
  settle(() => [...stack.map((page) => page.url), ...(topLayer() ? [OVER] : [])])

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
  screenChanges.value++
  return true
}

/** Opens a page in the place of the one in front. */
export function replacePage(path: string, query?: Record<string, unknown>): boolean {
  const address = parsePageUrl(query ? pageUrl(path, query) : path)
  if (!address) return false
  if (isTab(address.path)) return switchTab(address.path)
  put(address, stack.length - 1)
  return true
}

/** Brings a tab to the front and closes every page that is no tab. */
export function switchTab(path: string): boolean {
  const address = parsePageUrl(path)
  if (!address || !isTab(address.path)) return false
  put(address, 0)
  return true
}

/** Goes back so many pages, at most to the first; false where there is none to go back to. */
export function goBack(pages = 1): boolean {
  const back = Math.min(pages, stack.length - 1)
  if (back < 1) return false
  change(() => closeFrom(stack.length - back))
  return true
}

/** Brings the stack to where the history stands: what lies above closes, what is missing opens anew. */
function follow(places: string[]) {
  const urls = places.filter((place) => place !== OVER)
  change(() => {
    closeFrom(urls.length)
    for (const url of urls.slice(stack.length)) {
      stack.push(create(parsePageUrl(url) ?? parsePageUrl(ENTRY)!, stack.length))
    }
  })
}

/** Follows the browser's own buttons and addresses typed by hand, and opens the first page. */
export function startPages() {
  const places = startHistory({
    moved(places, back) {
      const layer = back && topLayer()
      if (!layer) return follow(places)
      layer.close()
      settlePages()
    },
    linked() {
      const address = parsePageUrl(location.hash)
      if (address) put(address, isTab(address.path) ? 0 : stack.length)
      else history.back()
    },
  })
  follow(places ?? [location.hash])
  watch(
    () => topPage.value!.title.value,
    (title) => void (document.title = title),
    { immediate: true },
  )
}

/** How long one sees what has happened before a page is left, in milliseconds. */
const A_MOMENT = 500

/**
 * The ways from a page to others. They lead on only while it is in front: who has left it by the time that an
 * answer comes stays where they are.
 */
function waysFrom(page?: Page) {
  const inFront = () => topPage.value === page
  return {
    /** Whether the page is the one in front. */
    inFront,
    /** Whether it is, with nothing open over it. */
    isClear: () => inFront() && layersInFront().every(({ unseen }) => unseen),
    /** Opens a page on top of it; a tab is switched to. */
    open: (...place: Parameters<typeof openPage>) => inFront() && openPage(...place),
    /** Opens a page in its place. */
    replace: (...place: Parameters<typeof replacePage>) => inFront() && replacePage(...place),
    /** Goes back, or home from the only page, once what was said has been read; at once with 0. */
    async leave(delay = A_MOMENT, pages = 1) {
      if (delay) await new Promise((read) => setTimeout(read, delay))
      if (inFront() && !goBack(pages)) switchTab(tabs[0]!.path)
    },
  }
}

export type Ways = ReturnType<typeof waysFrom>

/** The ways from the page in front, for functions outside of components. Ask before anything is waited for. */
export const fromHere = () => waysFrom(topPage.value)

/* What a page and the components on it use. */

export const PAGE: InjectionKey<Page> = Symbol('page')

/** The page that the calling component stands on, and the ways from there. */
export function usePage() {
  const page = inject(PAGE)
  if (!page) throw new Error('usePage is for components on a page')
  return {
    ...waysFrom(page),
    query: page.query,
    page,
    setTitle: (title: string) => void (page.title.value = title),
    /**
     * How long a carousel on the page rests before it turns by itself. It stays still (0) under other pages, and
     * for who asks for less motion.
     */
    whileInFront: (time: number) => (topPage.value === page && allowsMotion() ? time : 0),
    /** The page under it; nothing for the first one. */
    below: () => stack[page.depth - 1],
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
/** The button in the title bar was tapped. */
export const onTitleButton = hook('titleButton')
