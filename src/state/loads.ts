import { reactive } from 'vue'
import {
  ask,
  call,
  errorContext,
  NO_ACCESS,
  showRefusal,
  succeeded,
  watchChanges,
} from '@/libs/core'

/** Paging arguments of a list request, besides its filters. */
export interface PagingArgs {
  /** Append a further page instead of reloading the list. */
  ismore?: unknown
  /** Rows per page. A negative number requests all rows. */
  limit?: number
  /** Tells the service that a detail page continues the list of another page. */
  isDetail?: boolean
}

/** Load state of a list, for the screens that show it. */
export interface Paging {
  loading: boolean
  /** There are no further rows. */
  ended: boolean
  /** The last request failed. The previous rows are kept, unless the user may no longer see them. */
  failed: boolean
  /** Reason of the service for refusing the request. */
  refusal?: string
  /** The last reload failed, so the rows may be outdated. */
  stale: boolean
  /** The first page has been loaded. */
  loaded: boolean
  /** Filter of the loaded rows. Another page may have loaded the same list with a different filter. */
  filter: string
  /** Filter of the rows that will replace the present ones. Empty while a further page loads, which only extends them. */
  awaited: string
}

/** List for `<RefreshList :of>`. */
export interface RowList<Row extends object, Args extends PagingArgs> {
  readonly rows: readonly Row[]
  readonly paging: Paging
  /** Receives the filter, and `ismore` for a further page. */
  load: (args: Args) => Promise<unknown>
}

interface LoadOptions {
  /** Field of the response that contains the rows or the record. `''` takes the whole response as the record. */
  from?: string
  /**
   * Error text for a failure without a message from the service. Without `fail`, failures stay silent. They also do if
   * the screen shows the error itself and loads with `loadQuietly`.
   */
  fail?: string
  /** False for the few paths of the service that use plain JSON. */
  scramble?: boolean
}

export interface RecordOptions<Item> extends LoadOptions {
  /** Normalises the record. Returns nothing for an empty one, which stands for a record that doesn't exist. */
  shape?: (item: Item) => Item | undefined
}

export interface RowOptions<Item> extends LoadOptions {
  /** Normalises a row. Returns an empty array to drop an unreadable one. */
  shape?: (item: Item) => Item | Item[]
  /** Name of the request field for the number of loaded rows. */
  offsetField?: 'offset' | 'start'
  /** Further pages contain older rows and are inserted above. Each page is sorted with the oldest row first. */
  above?: boolean
  /** The service keeps old rows in an archive and counts them separately. They follow the recent ones. */
  hasArchive?: boolean
  /** The list has only one page. `'first'` shows only the first page of a longer list. */
  onePage?: boolean | 'first'
  /** Returns the rows if they are nested deeper in the response. */
  find?(reply: object): Item[] | null | undefined
  /**
   * Returns the loaded rows with what the user has done to the present ones on the screen, such as a selection. Called
   * when the loaded rows replace them.
   */
  keep?(rows: Item[], present: Item[]): Item[]
  /** Reads other data from the response, such as totals. Not called for outdated responses. */
  onReply?(reply: object): void
}

export type State = Record<string, unknown>

/** Default number of rows per page. */
const LIMIT = 20

const nothingKnown = (): Paging => ({
  loading: false,
  ended: false,
  failed: false,
  refusal: undefined,
  stale: false,
  loaded: false,
  filter: '',
  awaited: '',
})

/** Returns the filter of a list request as text, without its paging arguments. */
export function filterOf(args: PagingArgs): string {
  const place = { ismore: 0, limit: 0, isDetail: 0 }
  return JSON.stringify(Object.entries(args).filter(([name]) => !(name in place)))
}

const isArchived = (row: unknown) => !!(row as { issegs?: number }).issegs

/** Returns a unique key of a row, if it has an id. Archived and recent rows have separate ids. */
export function keyOf(row: unknown): string | undefined {
  const { id, idstr } = row as { id?: number; idstr?: string }
  const name = id ?? idstr
  return name === undefined ? undefined : `${isArchived(row)}/${name}`
}

/**
 * Returns the rows of a page that the list doesn't have yet. New rows posted since the last request shift the others,
 * so the next page may begin with known rows. Rows without an id may be equal to each other. They are only dropped if
 * the whole page is known.
 */
function newRows<Row>(page: Row[], present: Row[]): Row[] {
  const keys = new Set(present.map(keyOf))
  const rows = page.filter((row) => keyOf(row) === undefined || !keys.has(keyOf(row)))
  if (!rows.length || keyOf(rows[0]) !== undefined) return rows
  const contents = new Set(present.map((row) => JSON.stringify(row)))
  return rows.every((row) => contents.has(JSON.stringify(row))) ? [] : rows
}

/** Detects the last page of a list. The service decides how many rows a page has, whatever limit was requested. */
export class PageLengths {
  private longest = 0

  /** The last page is empty, or shorter than an earlier one. */
  isLast(length: number, limit: number): boolean {
    const isShort = length < Math.min(limit, this.longest)
    this.longest = Math.max(this.longest, length)
    return !length || isShort
  }
}

/** Storage of the rows. */
interface Shelf<Row> {
  rows: Row[]
}

/** The first rows of a list, up to the last loaded page, and the place where the next page begins. */
class LoadedRows<Row> {
  private inArchive = false
  /** Number of rows on pages without new rows. The offset of the next page must include them. */
  private passed = 0
  /** Number of such pages since the last new row. */
  private repeats = 0

  constructor(
    private readonly lengths: PageLengths,
    /** Contains the rows. The app may change those on the screen at any time. */
    public shelf: Shelf<Row> = { rows: [] },
  ) {}

  /** Returns the fields that request the next page. */
  next(limit: number, options: RowOptions<Row>): object {
    const { offsetField = 'offset', onePage, hasArchive } = options
    // The user can't request the rest of a list without pages, so its request has no limit.
    if (onePage === true) return { limit: undefined }
    const { rows } = this.shelf
    const ismore = rows.length > 0
    if (!hasArchive) return { ismore, [offsetField]: rows.length + this.passed, limit }
    const counted = rows.filter((row) => isArchived(row) === this.inArchive)
    const issegs = Number(this.inArchive)
    return { ismore, [offsetField]: counted.length + this.passed, issegs, limit }
  }

  /** Adds the next page. Returns whether the list has ended. */
  add(page: Row[], limit: number, options: RowOptions<Row>): boolean {
    const { shape, above, onePage, hasArchive } = options
    const { rows } = this.shelf
    const fresh = newRows(shape ? page.flatMap(shape) : page, rows)
    this.shelf.rows = above ? [...fresh, ...rows] : [...rows, ...fresh]

    this.repeats = fresh.length ? 0 : this.repeats + 1
    if (!fresh.length) this.passed += page.length
    // A service that ignores the offset sends the same rows again and again. A single repeated page is normal in a busy
    // list: a whole page of rows may have been posted since the last request.
    const isStuck = this.repeats > 1
    const isLast = limit < 0 || !!onePage || isStuck || this.lengths.isLast(page.length, limit)
    if (!isLast || !hasArchive || this.inArchive) return isLast
    this.inArchive = true
    this.passed = this.repeats = 0
    return false
  }
}

/** Loads the rows of one list. Ignores outdated responses, so that the rows of different filters never mix. */
export class Rows<Row = unknown> {
  readonly paging = reactive(nothingKnown())
  private asked = 0
  private readonly lengths = new PageLengths()
  /** The rows on the screen. */
  private shown: LoadedRows<Row>

  constructor(readonly shelf: Shelf<Row>) {
    this.shown = new LoadedRows(this.lengths, shelf)
  }

  /** Resets the load state and ignores pending responses. */
  forget() {
    this.asked++
    this.shown = new LoadedRows(this.lengths, this.shelf)
    Object.assign(this.paging, nothingKnown())
  }

  /**
   * Loads the first page, or with `ismore` the next one. A next page extends the rows on the screen. A first page begins
   * a new list, which replaces them.
   */
  async load(
    path: string,
    args: PagingArgs & object = {},
    options: RowOptions<Row> = {},
  ): Promise<number | false> {
    const { ismore, limit = LIMIT } = args
    const { from = 'list', keep, fail, scramble } = options
    const { paging } = this
    const filter = filterOf(args)
    // A further page must continue the current rows, and only one loads at a time.
    if (ismore && (paging.loading || (paging.loaded && filter !== paging.filter))) return false

    const isReload = !ismore && paging.loaded && filter === paging.filter
    const inContext = errorContext()
    const isOutdated = watchChanges()
    const asked = ++this.asked
    Object.assign(paging, { loading: true, awaited: ismore ? '' : filter })

    let list = ismore ? this.shown : new LoadedRows<Row>(this.lengths)
    let count = 0
    for (;;) {
      // The service may send fewer rows than requested. A first page then takes several requests.
      const size = Math.max(limit - count, Math.min(limit, LIMIT))
      const body = { ...args, ...list.next(size, options) }
      const reply = await inContext(() =>
        ask<Record<string, Row[]>>(path, body, { scramble, handlesFailure: true }),
      )
      if (asked !== this.asked) return false
      if (!succeeded(reply)) {
        const refusal = reply?.msg
        // The first rows are already visible. The screen requests the next ones when the user reaches their end.
        if (count && list === this.shown && !refusal) {
          paging.loading = false
          return count
        }
        const stale = paging.stale || !ismore
        Object.assign(paging, { loading: false, failed: true, refusal, stale })
        if (fail) inContext(() => showRefusal(reply, fail))
        // The old rows have to go if the user may not see them any more, or if they don't match the new filter.
        if (!ismore && (reply?.code === NO_ACCESS || filter !== paging.filter)) {
          this.show(new LoadedRows(this.lengths))
          Object.assign(paging, { filter, loaded: false, ended: false })
        }
        return false
      }
      if (isOutdated()) {
        // After a write, the app updates only the rows on the screen. A new list has to start again.
        if (list !== this.shown) {
          list = new LoadedRows(this.lengths)
          count = 0
        }
        continue
      }
      options.onReply?.(reply)

      const page = (options.find ? options.find(reply) : reply[from]) ?? []
      const ended = list.add(page, size, options)
      count += page.length
      const isDone = ended || count >= (ismore ? 1 : limit)
      // A reload replaces all rows in one step, so that the list keeps its scroll position.
      if (isDone || (count && !isReload)) {
        this.show(list, keep)
        const known = { filter, loaded: true, failed: false, refusal: undefined, ended }
        const stale = paging.stale && !!ismore
        Object.assign(paging, { ...known, stale, loading: !isDone })
      }
      if (isDone) return count
    }
  }

  /** Puts a new list on the screen. */
  private show(list: LoadedRows<Row>, keep: RowOptions<Row>['keep'] = (rows) => rows) {
    if (list === this.shown) return
    this.shelf.rows = keep(list.shelf.rows, this.shelf.rows)
    list.shelf = this.shelf
    this.shown = list
  }

  /** Returns the list for a screen, with the function that loads it. */
  list<Args extends PagingArgs>(load: (args: Args) => Promise<unknown>) {
    const { shelf, paging } = this
    return {
      get rows() {
        return shelf.rows
      },
      paging,
      load,
    }
  }
}

/** Place of a list in the state: a key, or a key and the name of a list inside it. */
export type Place = string | readonly [key: string, name: string | number]

/**
 * Loads rows and records into the state of one module. Ignores responses to outdated requests and to requests of a
 * previous user.
 */
export class Loads {
  private lists = new Map<string, Rows>()
  /** The last request for each record: its number, and what it asked for. */
  private records = new Map<string, { asked: number; wanted?: string }>()

  constructor(private state: State) {}

  rows(place: Place): Rows {
    const [key, name] = [place].flat() as [string, (string | number)?]
    const id = name === undefined ? key : `${key}/${name}`
    let rows = this.lists.get(id)
    if (!rows) {
      const lists = () => (name === undefined ? this.state : (this.state[key] as State))
      const field = name ?? key
      rows = new Rows({
        get rows() {
          return (lists()[field] as unknown[] | null | undefined) ?? []
        },
        set rows(rows) {
          lists()[field] = rows
        },
      })
      this.lists.set(id, rows)
    }
    return rows
  }

  /** Resets the load state of a key and ignores pending responses. */
  forget(key: string) {
    for (const [id, rows] of this.lists) if (id.split('/')[0] === key) rows.forget()
    this.records.set(key, { asked: this.turn(key) })
  }

  private turn = (key: string) => (this.records.get(key)?.asked ?? 0) + 1

  /** Loads a record. The present one stays during a reload, and also after a failure. */
  async record(
    key: string,
    path: string,
    args: object = {},
    options: RecordOptions<unknown> = {},
  ): Promise<boolean> {
    const { from = key, shape, fail, scramble } = options
    const asked = this.turn(key)
    const wanted = JSON.stringify([path, args])
    if (wanted !== this.records.get(key)?.wanted) this.state[key] = null
    this.records.set(key, { asked, wanted })
    const reply = await call<State>(path, args, {
      fail: fail ?? false,
      scramble,
      handlesFailure: true,
    })
    if (!reply || asked !== this.records.get(key)!.asked) return false
    const sent = from ? reply[from] : reply
    const found = sent && shape ? shape(sent) : sent
    this.state[key] = found || null
    return !!found
  }
}
