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
import { OVER, syncHistory, startHistory } from './entries'
import { allowsMotion } from './screen'
import { dropPageValues } from './storage'

/**
 * The page stack. Pages stay alive while others are open above them, and tab pages as long as the app. The browser's
 * history follows the stack.
 */

export type Query = Record<string, string>

/** Events of a page. */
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

/** Whether a page slides in: from the right, or from the bottom (`up`). */
type Slide = boolean | 'up'

export class Page {
  readonly route: Route
  readonly title
  /** Whether the page is closed. Tasks that it has started must then have no further effect. */
  closed = false
  /** Closes or replaces the page as soon as it is in front again. */
  ending?: () => unknown
  private listeners = shallowReactive(new Map<keyof PageEvents, Listeners>())

  constructor(
    readonly id: number,
    readonly path: string,
    readonly query: Query,
    /** Number of pages below it. */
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

  hasListener(name: keyof PageEvents) {
    return !!this.listeners.get(name)?.size
  }

  /** Notifies the content that it ends, and resets the title. The page is then rendered again. */
  reset() {
    this.ending = undefined
    void this.emit('unload')
    this.title.value = this.route.title ?? DEFAULT_TITLE
  }

  /** Calls every listener. An error in one of them stops neither the others nor the navigation. */
  emit<Name extends keyof PageEvents>(name: Name, ...args: Parameters<PageEvents[Name]>) {
    const heard = [...(this.listeners.get(name) ?? [])]
    return Promise.all(heard.map(async (listener) => listener(...(args as never[]))))
  }
}

export const isTab = (path: string) => tabs.some((tab) => tab.path === path)

/** Open pages, from bottom to top. After a reload, the ones below the top page are not rendered yet. */
const stack = shallowReactive<Page[]>([])
let nextId = 1

export const topPage = computed(() => stack.at(-1))

/** Rendered pages: those that have been in front and are not closed. */
export const livePages = shallowReactive(new Set<Page>())

/** Returns the address of a page, such as `/pages/idols/detail?id=7`. It encodes the values, so callers must not. */
export function pageUrl(path: string, query: Record<string, unknown> = {}): string {
  const given = Object.entries(query).filter(([, value]) => value !== undefined && value !== null)
  const text = new URLSearchParams(given.map(([key, value]) => [key, String(value)])).toString()
  return `/${path.replace(/^\//, '')}${text && '?'}${text}`
}

interface Address {
  path: string
  query: Query
}

/** Parses `/pages/…?…`. Returns nothing if the app has no such page. */
export function parsePageUrl(url: string): Address | undefined {
  const [place = '', search = ''] = url.replace(/^#?\//, '').split(/\?(.*)/s)
  if (!Object.hasOwn(routes, place)) return undefined
  return { path: place, query: Object.fromEntries(new URLSearchParams(search)) }
}

/** Text that another app has taken for the end of a link: `…?id=7。快来看`, `…?id=7 快来看` or `…?id=7)`. */
const ADDED = /[ ),.!~]*(?:[^\x20-\x7e].*)?$/s

/** Whether a parameter is an id, which never contains such text. `s` is a search word for lists, otherwise an id. */
const isId = (path: string, name: string) =>
  /id(str)?$/.test(name) || (name === 's' && !path.endsWith('/list'))

function decoded(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** Parses a link from another app, which may have added text to it or encoded it once more. */
export function parseLink(link: string): Address | undefined {
  const plain = decoded(link)
  const address =
    parsePageUrl(link) ?? parsePageUrl(plain) ?? parsePageUrl(plain.replace(ADDED, ''))
  if (!address) return undefined
  const { path, query } = address
  for (const name in query) {
    if (isId(path, name)) query[name] = query[name]!.replace(ADDED, '')
  }
  return address
}

function create({ path, query }: Address, depth: number, animated: Slide = false): Page {
  const kept = isTab(path) && [...livePages].find((page) => page.path === path)
  return kept || new Page(nextId++, path, query, depth, animated)
}

/** Changes the stack, and notifies the page that was in front and the one that is now. */
function change(edit: () => void) {
  const before = topPage.value
  edit()
  const after = topPage.value!
  livePages.add(after)
  settlePages()
  if (before === after) return
  if (before && !before.closed) void before.emit('hide')
  const { ending } = after
  after.ending = undefined
  if (ending) ending()
  else void after.emit('show')
}

/**
 * Counts changes of the screen that the user may not expect, such as a page that opens. A tap on the earlier content
 * must not reach the new one, so taps are blocked for a moment after each change.
 */
export const screenChanges = ref(0)
export const blockTapsBriefly = () => void screenChanges.value++

function close(page: Page) {
  screenChanges.value++
  page.closed = true
  livePages.delete(page)
  void page.emit('unload')
}

/** Closes all pages from a depth upwards. Tab pages leave the stack, but stay alive. */
function closeFrom(depth: number) {
  dropPageValues(depth)
  for (const page of stack.splice(depth).reverse()) if (!isTab(page.path)) close(page)
}

/** Puts a page at a depth. It replaces the page there and all above it. */
function put(address: Address, depth: number, animated?: Slide) {
  change(() => {
    closeFrom(depth)
    stack.push(create(address, depth, animated))
  })
}

/* Layers over the pages: popups, sheets, pictures. Going back closes the top one first. */

interface Layer {
  /** Page under the layer. Without one, the layer covers the whole app. */
  page?: Page
  close: () => void
  /** The layer only intercepts going back, and shows nothing. */
  unseen?: boolean
}

/** Open layers, from bottom to top. */
const layers = shallowReactive(new Set<Layer>())
const layersInFront = () => [...layers].filter(({ page }) => !page || page === topPage.value)
const topLayer = () => layersInFront().at(-1)

/** Adds a layer on top, until the returned function is called. */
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
 * Adds a layer over the page of the calling component while `open` returns true. Going back then closes the layer
 * instead of the page. If the layer refuses to close, the page stays open, too.
 */
export function useLayer(open: () => boolean, close: () => void, { unseen = false } = {}) {
  const page = inject(PAGE, undefined)
  watch(open, (shown, _, onCleanup) => shown && onCleanup(addLayer({ page, close, unseen })), {
    immediate: true,
  })
}

/** Updates the browser's history after the stack or its layers have changed. */
const settlePages = () =>
  syncHistory(() => [...stack.map((page) => page.url), ...(topLayer() ? [OVER] : [])])

interface OpenOptions {
  animated?: Slide
}

/** Opens a page above the current one. If it is a tab page, switches to the tab instead. */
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

/** Replaces the current page. */
export function replacePage(path: string, query?: Record<string, unknown>): boolean {
  const address = parsePageUrl(query ? pageUrl(path, query) : path)
  if (!address) return false
  if (isTab(address.path)) return switchTab(address.path)
  put(address, stack.length - 1)
  return true
}

/** Switches to a tab and closes all other pages except tabs. */
export function switchTab(path: string): boolean {
  const address = parsePageUrl(path)
  if (!address || !isTab(address.path)) return false
  put(address, 0)
  return true
}

/** Goes back a number of pages, at most to the first one. Returns false if there is no page to go back to. */
export function goBack(pages = 1): boolean {
  const back = Math.min(pages, stack.length - 1)
  if (back < 1) return false
  change(() => closeFrom(stack.length - back))
  return true
}

/** Updates the stack after the browser's history has moved: closes the pages above, and creates missing ones. */
function follow(places: string[]) {
  const urls = places.filter((place) => place !== OVER)
  change(() => {
    closeFrom(urls.length)
    for (const url of urls.slice(stack.length)) {
      stack.push(create(parsePageUrl(url) ?? parsePageUrl(ENTRY)!, stack.length))
    }
  })
}

/** Opens the first page. Then follows the browser's buttons and addresses typed by the user. */
export function startPages() {
  const places = startHistory({
    moved(places, back) {
      const layer = back && topLayer()
      if (!layer) return follow(places)
      layer.close()
      settlePages()
    },
    linked() {
      const address = parseLink(location.hash)
      if (address) put(address, isTab(address.path) ? 0 : stack.length)
      else history.back()
    },
  })
  if (places) follow(places)
  // A link that was opened in a used window drops the values of the earlier pages.
  else put(parseLink(location.hash) ?? parsePageUrl(ENTRY)!, 0)
  watch(
    () => topPage.value!.title.value,
    (title) => void (document.title = title),
    { immediate: true },
  )
}

/** Delay (ms) before a page closes, so that the user can see the result of their action. */
const A_MOMENT = 500

/**
 * Returns the navigation functions of a page. They do nothing while another page is in front, so a late response can't
 * take the user away from it.
 */
function navigationOf(page?: Page) {
  const inFront = () => topPage.value === page
  /**
   * Closes or replaces the page. If another page covers it, this happens when the user returns. Otherwise they would
   * find a form that has been sent, and could send it again.
   */
  function end(step: () => boolean): boolean {
    if (inFront()) return step()
    if (page) page.ending = step
    return false
  }
  return {
    /** Whether the page is in front. */
    inFront,
    /** Whether the page is in front and no visible layer covers it. */
    isClear: () => inFront() && layersInFront().every(({ unseen }) => unseen),
    /** Opens another page above this one, or switches to a tab. */
    open: (...place: Parameters<typeof openPage>) => inFront() && openPage(...place),
    /** Replaces this page with another one. Returns false if that has to wait until the user returns to it. */
    replace: (...place: Parameters<typeof replacePage>) => end(() => replacePage(...place)),
    /**
     * Goes back after a delay that lets the user read a message (0 for none). From the only page it goes to the home
     * tab.
     */
    async leave(delay = A_MOMENT, pages = 1) {
      if (delay) await new Promise((read) => setTimeout(read, delay))
      end(() => goBack(pages) || switchTab(tabs[0]!.path))
    },
  }
}

export type PageNavigation = ReturnType<typeof navigationOf>

/**
 * Returns the navigation functions of the current page, for use outside of components. Call it before the first
 * `await`.
 */
export const currentPageNavigation = () => navigationOf(topPage.value)

/* Composables for pages and their components. */

export const PAGE: InjectionKey<Page> = Symbol('page')

/** Returns the page of the calling component, with its navigation functions. */
export function usePage() {
  const page = inject(PAGE)
  if (!page) throw new Error('usePage is for components on a page')
  return {
    ...navigationOf(page),
    query: page.query,
    page,
    setTitle: (title: string) => void (page.title.value = title),
    /**
     * Returns the autoplay interval of a carousel. It is 0 (no autoplay) while another page is in front, and for users
     * who prefer reduced motion.
     */
    whileInFront: (time: number) => (topPage.value === page && allowsMotion() ? time : 0),
    /** Returns the page below this one, if there is one. */
    below: () => stack[page.depth - 1],
  }
}

const hook =
  <Name extends keyof PageEvents>(name: Name) =>
  (listener: PageEvents[Name]) => {
    onScopeDispose(usePage().page.on(name, listener))
  }

/** Runs once, when the page has been mounted. */
export const onLoad = hook('load')
/**
 * Runs each time the page comes to the front: when it opens, when the page above it closes, and when the app returns to
 * the foreground.
 */
export const onShow = hook('show')
/** Runs once, after the page was rendered for the first time. */
export const onReady = hook('ready')
export const onHide = hook('hide')
/** Runs when the page closes, or when it is reset because the user has signed out. */
export const onUnload = hook('unload')
/** Runs when the user pulls the page down. The loading indicator stays until the returned promise settles. */
export const onPullDownRefresh = hook('pullDownRefresh')
/** Runs when the user taps the button in the title bar. */
export const onTitleButton = hook('titleButton')
