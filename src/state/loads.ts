import { reactive } from 'vue'
import { askLatest, call, errorContext, showRefusal, succeeded } from '@/libs/core'

/** What a list request carries beside its filters. */
export interface PagingArgs {
  /** Append a further page instead of starting anew. */
  ismore?: unknown
  /** Rows already loaded; counted here when the caller does not say. */
  offset?: number
  /** Rows already loaded, for the lists where the service calls them so. */
  start?: number
  /** 1 reads on in the archive of older rows. */
  issegs?: number
  /** Rows a page; a negative number asks for all of them. */
  limit?: number
}

/** What is known about the rows under one key; screens show it. */
export interface Paging {
  loading: boolean
  /** There are no further rows. */
  ended: boolean
  /** The last load failed. When no answer came, the rows from before it are still there. */
  failed: boolean
  /** The words in which the service refused the rows. */
  refusal?: string
  /** A first page has been loaded. */
  loaded: boolean
  /** What the rows were asked for with: another page may have loaded others into the same place. */
  filter: string
  /** What the rows that are on their way were asked for with. */
  awaited: string
}

/** A list as `<RefreshList :of>` shows it. */
export interface RowList<Row extends object, Args extends PagingArgs> {
  readonly rows: readonly Row[]
  readonly paging: Paging
  /** Gets the filter, and `ismore` for a further page. */
  load: (args: Args) => Promise<unknown>
}

interface LoadOptions {
  /** Field of the reply that holds the rows or the record; a record can also be all of it (`''`). */
  from?: string
  /**
   * Shown when the load fails and the service says nothing; without it a failure stays silent. So it does where
   * the screen shows it in its place, and `loadQuietly`s the load.
   */
  fail?: string
  /** Off for the few paths of the service that speak plain JSON. */
  scramble?: boolean
}

export interface RecordOptions<Item> extends LoadOptions {
  /** Puts the record into the form in which the screens want it. */
  shape?: (item: Item) => Item
}

export interface RowOptions<Item> extends LoadOptions {
  /** Puts a row into the form in which the screens want it; no row at all for one that can't be read. */
  shape?: (item: Item) => Item | Item[]
  /** Under which name the service is told how many rows are there. */
  place?: 'offset' | 'start'
  /** Each page is older than what is there and stands over it, the oldest row first. */
  above?: boolean
  /**
   * For a list in several parts, each counted apart: the places at which a page can begin, given the
   * rows that are held. The next part follows at once where one ends.
   */
  parts?: (held: Item[]) => PagingArgs[]
  /** Only the first page is ever shown. */
  onePage?: boolean
  /** Finds the rows where they stand deeper in the reply. */
  find?(reply: object): Item[] | null | undefined
  /** Takes what else the reply has, such as totals. A late answer is not inContext here either. */
  also?(reply: object): void
}

export type State = Record<string, unknown>

/** Rows that the service sends a page, unless a screen asks for another number. */
const LIMIT = 20

const nothingKnown = (): Paging => ({
  loading: false,
  ended: false,
  failed: false,
  refusal: undefined,
  loaded: false,
  filter: '',
  awaited: '',
})

/** The filter of a list request: everything but the place in the list. */
export function filterOf(args: PagingArgs): string {
  const place = { ismore: 0, offset: 0, start: 0, issegs: 0, limit: 0 }
  return JSON.stringify(Object.entries(args).filter(([name]) => !(name in place)))
}

/** Names a row by its id. Archived orders are counted apart from recent ones. */
function keyOf(row: unknown): string | undefined {
  const { id, idstr, issegs = 0 } = row as { id?: number; idstr?: string; issegs?: number }
  const name = id ?? idstr
  return name === undefined ? undefined : `${issegs}/${name}`
}

/**
 * The rows of a page that the list doesn't have yet. Rows posted since the last request move the others, so the next
 * page may begin with known ones. Rows without an id may repeat each other, but a whole page doesn't.
 */
function newRows<Row>(page: Row[], present: Row[]): Row[] {
  const keys = new Set(present.map(keyOf))
  const rows = page.filter((row) => keyOf(row) === undefined || !keys.has(keyOf(row)))
  if (!rows.length || keyOf(rows[0]) !== undefined) return rows
  const contents = new Set(present.map((row) => JSON.stringify(row)))
  return rows.every((row) => contents.has(JSON.stringify(row))) ? [] : rows
}

/** Finds the last page of a list. The service decides how many rows a page has, whatever number was requested. */
export class PageLengths {
  private longest = 0

  /** The last page is empty, or shorter than an earlier one. */
  isLast(length: number, limit: number): boolean {
    const isShort = length < Math.min(limit, this.longest)
    this.longest = Math.max(this.longest, length)
    return !length || isShort
  }
}

/** Where rows are kept. */
interface Shelf<Row> {
  rows: Row[]
}

/** Loads the rows of one list, so that no late answer lands behind the rows of another filter. */
export class Rows<Row = unknown> {
  readonly paging = reactive(nothingKnown())
  private asked = 0
  /** Rows of pages that had nothing new. The next page begins after them. */
  private passed = 0
  /** The last page had nothing new. */
  private isRepeating = false
  private readonly lengths = new PageLengths()

  constructor(readonly shelf: Shelf<Row>) {}

  /** Forgets what is known about the rows; an answer on its way is dropped. */
  forget() {
    this.asked++
    Object.assign(this.paging, nothingKnown())
  }

  async load(
    path: string,
    args: PagingArgs & object = {},
    options: RowOptions<Row> = {},
  ): Promise<number | false> {
    const {
      from = 'list',
      place = 'offset',
      above,
      parts,
      onePage,
      shape,
      fail,
      scramble,
    } = options
    const { paging, shelf } = this
    const inContext = errorContext()
    const filter = filterOf(args)
    const more = !!args.ismore
    // A further page belongs behind the rows it continues, and there is one at a time.
    if (more && (paging.loading || (paging.loaded && filter !== paging.filter))) return false

    if (!more) {
      this.passed = 0
      this.isRepeating = false
    }
    let rows = more ? shelf.rows : []
    const { limit = LIMIT } = args
    let { [place]: before = rows.length + this.passed } = args
    // The first page is as long as the app wants it, however many pages of the service that takes.
    const wanted = more ? 1 : limit
    const asked = ++this.asked
    Object.assign(paging, { loading: true, awaited: filter })

    /** A reload replaces all rows in one step, so that the list keeps its scroll position. */
    const isReload = !more && paging.loaded && filter === paging.filter
    let count = 0
    let partsEnded = 0
    for (;;) {
      const places = parts?.(rows) ?? [{ [place]: before }]
      const at = places[partsEnded] ?? places.at(-1)!
      const size = count ? Math.max(limit - count, Math.min(limit, LIMIT)) : limit
      const body = { ...args, ...at, limit: size }
      const reply = await askLatest<Record<string, Row[]>>(path, body, {
        scramble,
        handlesFailure: true,
      })
      if (asked !== this.asked) return false
      if (!succeeded(reply)) {
        const refusal = reply?.msg
        // The screen shows the first rows already, and requests the next ones at their end.
        if (count && !isReload && !refusal) {
          paging.loading = false
          return count
        }
        Object.assign(paging, { loading: false, failed: true, refusal })
        if (fail) inContext(() => showRefusal(reply, fail))
        // The old rows don't answer a new filter, and a refusal may mean that the user lost access to them.
        if (!more && (refusal || filter !== paging.filter)) {
          shelf.rows = []
          Object.assign(paging, { filter, loaded: false, ended: false })
        }
        return false
      }
      options.also?.(reply)
      const list = (options.find ? options.find(reply) : reply[from]) ?? []
      // A deleted record may leave an empty row.
      const there = list.filter(Boolean)
      const fresh = newRows(shape ? there.flatMap(shape) : there, rows)
      // A service that ignores the offset sends the same rows again. A busy list may do so once, when a whole page
      // was posted since the last request.
      const isRepeated = !fresh.length && this.isRepeating
      this.isRepeating = !fresh.length
      const isLast = this.lengths.isLast(list.length, size) || isRepeated
      const hasPartEnded = size < 0 || !!onePage || isLast
      const ended = hasPartEnded && at === places.at(-1)
      const isDone = ended || (!hasPartEnded && count + list.length >= wanted)

      rows = above ? [...fresh, ...rows] : [...rows, ...fresh]
      if (isDone || (list.length && !isReload)) {
        shelf.rows = rows
        const known = { filter, loaded: true, failed: false, refusal: undefined, ended }
        Object.assign(paging, { ...known, loading: !isDone })
      }
      if (!fresh.length) this.passed += list.length
      before += list.length
      count += list.length
      if (hasPartEnded) partsEnded++
      if (isDone) return count
    }
  }

  /** The list for a screen, which loads it with this. */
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

/** A key of the state that has rows, or a key and the name of a list inside it. */
export type Place = string | readonly [key: string, name: string | number]

/**
 * Loads rows and records into the state of one module. Neither a record asked for later nor the next user
 * of the phone meets a late answer.
 */
export class Loads {
  private lists = new Map<string, Rows>()
  private records = new Map<string, number>()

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

  /** Forgets what was loaded under a key; an answer on its way is dropped. */
  forget(key: string) {
    for (const [id, rows] of this.lists) if (id.split('/')[0] === key) rows.forget()
    this.records.set(key, (this.records.get(key) ?? 0) + 1)
  }

  async record(
    key: string,
    path: string,
    args: object = {},
    options: RecordOptions<unknown> = {},
  ): Promise<boolean> {
    const { from = key, shape, fail, scramble } = options
    const asked = (this.records.get(key) ?? 0) + 1
    this.records.set(key, asked)
    this.state[key] = null
    const reply = await call<State>(path, args, {
      fail: fail ?? false,
      scramble,
      handlesFailure: true,
    })
    if (asked !== this.records.get(key)) return false
    const found = from ? reply?.[from] : reply
    if (!found) return false
    this.state[key] = shape ? shape(found) : found
    return true
  }
}
