import { reactive } from 'vue'
import { ask, getToken, showRefusal, succeeded } from '@/libs/core'

/** What a list request carries beside its filters. */
export interface PagingArgs {
  /** Append a further page instead of starting anew. */
  ismore?: unknown
  /** Rows already loaded; counted here when the caller does not say. */
  offset?: number
  /** The same, for the lists that the service counts under this name. */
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
  /** The last load failed; the rows from before it are still there. */
  failed: boolean
  /** A first page has been loaded. */
  loaded: boolean
  /** What the rows were asked for with: another page may have loaded others into the same place. */
  filter: string
}

export interface LoadOptions<Item> {
  /** Field of the reply that holds the rows or the record; a record can also be all of it (`''`). */
  from?: string
  /** Puts an item into the form in which the screens want it. */
  shape?: (item: Item) => Item
  /** Under which name the service is told how many rows are there already. */
  place?: 'offset' | 'start'
  /**
   * For a list in several parts, each counted apart: the places at which a page can begin, given the
   * rows that are held. The next part follows at once where one ends.
   */
  parts?: (held: Item[]) => PagingArgs[]
  /** Shown when the load fails and the service says nothing; without it a failure stays silent. */
  fail?: string
  /** Off for the few paths of the service that speak plain JSON. */
  scramble?: boolean
}

export type State = Record<string, unknown>

/** Rows that the service sends a page, unless a screen asks for another number. */
const LIMIT = 20

const nothingKnown = (): Paging => ({
  loading: false,
  ended: false,
  failed: false,
  loaded: false,
  filter: '',
})

/** The filter of a list request: everything but the place in the list. */
export function filterOf(args: PagingArgs): string {
  const { ismore: _, offset: __, start: ___, issegs: ____, limit: _____, ...filter } = args
  return JSON.stringify(filter)
}

/**
 * Loads rows and records into the state of one module, so that no late answer lands in the wrong
 * place: neither behind the rows of another filter, nor in the place of a record asked for later, nor
 * with the next user of the phone.
 */
export class Loads {
  private pagings = new Map<string, Paging & { asked: number }>()
  private records = new Map<string, number>()

  constructor(
    private state: State,
    private belongsToUser: (key: string) => boolean,
  ) {}

  paging(key: string) {
    let paging = this.pagings.get(key)
    if (!paging) {
      paging = reactive({ ...nothingKnown(), asked: 0 })
      this.pagings.set(key, paging)
    }
    return paging
  }

  /** Forgets what was loaded under a key; an answer on its way is dropped. */
  forget(key: string) {
    const paging = this.paging(key)
    Object.assign(paging, { ...nothingKnown(), asked: paging.asked + 1 })
    this.records.set(key, (this.records.get(key) ?? 0) + 1)
  }

  async rows(
    key: string,
    path: string,
    args: PagingArgs & State = {},
    { from = 'list', place = 'offset', parts, shape, fail, scramble }: LoadOptions<unknown> = {},
  ): Promise<number | false> {
    const paging = this.paging(key)
    const filter = filterOf(args)
    const more = !!args.ismore
    // A further page belongs behind the rows it continues, and there is one at a time.
    if (more && (paging.loading || (paging.loaded && filter !== paging.filter))) return false

    const rows = () => (this.state[key] as unknown[] | null) ?? []
    const held = more ? rows() : []
    const { [place]: before = held.length, limit = LIMIT } = args
    const places = parts?.(held) ?? [{ [place]: before }]
    const asked = ++paging.asked
    paging.loading = true

    let count = 0
    for (const at of places) {
      const body = { ...args, ...at, limit }
      const reply = await this.ask<Record<string, unknown[]>>(key, path, body, scramble)
      if (asked !== paging.asked) return false
      if (!succeeded(reply)) {
        Object.assign(paging, { loading: false, failed: true })
        if (fail) showRefusal(reply, fail)
        // The rows of another filter must not pass for the answer to this one.
        if (!more && filter !== paging.filter) {
          this.state[key] = []
          Object.assign(paging, { filter, loaded: false, ended: false })
        }
        return false
      }
      const list = reply[from] ?? []
      const short = limit < 0 || list.length < limit
      const done = !short || at === places.at(-1)
      if (list.length || done) {
        const present = more || count ? rows() : []
        this.state[key] = [...present, ...(shape ? list.map(shape) : list)]
        const known = { filter, loaded: true, failed: false, ended: done && short }
        Object.assign(paging, { ...known, loading: !done })
      }
      count += list.length
      if (done) break
    }
    return count
  }

  async record(
    key: string,
    path: string,
    args: object = {},
    { from = key, shape, fail, scramble }: LoadOptions<unknown> = {},
  ): Promise<boolean> {
    const asked = (this.records.get(key) ?? 0) + 1
    this.records.set(key, asked)
    this.state[key] = null
    const reply = await this.ask<State>(key, path, args, scramble)
    if (asked !== this.records.get(key)) return false
    const found = from ? reply?.[from] : reply
    if (!succeeded(reply) || !found) {
      if (fail) showRefusal(reply, fail)
      return false
    }
    this.state[key] = shape ? shape(found) : found
    return true
  }

  private async ask<Payload>(key: string, path: string, body: object, scramble?: boolean) {
    const token = getToken()
    const reply = await ask<Payload>(path, body, { scramble })
    if (this.belongsToUser(key) && token !== getToken()) this.forget(key)
    return reply
  }
}
