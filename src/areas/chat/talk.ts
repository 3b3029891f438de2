import { computed, reactive, shallowRef } from 'vue'
import { ask, randStr, succeeded } from '@/libs/core'
import { PageLengths } from '@/state/loads'
import { useUserSrv } from '@/state/userSrv'
import { imClient, type ImMessage } from './imClient'

/** Something said in a talk. */
export interface Said {
  /** The service's number, in its order; until that is known, the one that this phone gave it. */
  id: number | string
  /** The number that the phone of its writer gave it. */
  seqno?: string
  /** On its way: the chat server has not got it yet. */
  waiting?: boolean
  /** Where it stands among the numbered ones until it has its own number. */
  position?: number
  /** Its own is greater than this one. */
  saidAfter?: number
}

/** As the service sends it, or the chat server pushes it. */
export type Sent = { id?: number; [field: string]: unknown }

interface Source<Row extends Said> {
  path: string
  /** Whose talk it is, and about what. */
  about: object
  /** The first page has so many rows. */
  size?: number
  /** Reads what was sent; nothing when it can't be read. */
  read: (sent: never) => Row[]
  /** How a message from this phone stands in it; nothing when it belongs to another talk. */
  own: (message: ImMessage) => Omit<Row, 'id'> | undefined
  /** Author and content. They identify a message that the service sends without the number of its phone. */
  contentOf: (row: Row) => string
  /** The service is also told how many messages are loaded. */
  isCounted?: boolean
}

/** The service gives no more rows at a time. */
const MOST = 100
/** Who was away while more was said than so many pages begins anew with the last of it. */
const PAGES = 6
/** Of what is heard hour after hour, so much stays. */
const KEPT = 500

/** Behind all that has a number. */
const LAST = Number.MAX_SAFE_INTEGER

const numberOf = (row?: Said) => row?.position ?? Number(row?.id ?? 0)

/** Puts rows where the service's order has them, each once. One that is there stays the same row. */
function merge<Row extends Said>(here: Row[], others: Row[]): Row[] {
  const all = new Map([...others, ...here].map((row) => [row.id, row]))
  return [...all.values()].sort((one, other) => numberOf(one) - numberOf(other))
}

/**
 * What is said between people, the oldest first, each message once. What comes from the service lies in its
 * order, however often and over whatever line it came; what this phone sends stands last until it has arrived.
 */
export class Talk<Row extends Said> {
  readonly paging = reactive({ loading: false, loaded: false, failed: false, ended: false })
  private readonly numbered = shallowRef<Row[]>([])
  /** The chat server has got these, and the service has not told their numbers yet. */
  private readonly arrived = shallowRef<Row[]>([])
  /** Up to this number nothing is missing; not set while that is so of everything. */
  private completeTo?: number
  private asked = 0
  private most = KEPT
  private readonly lengths = new PageLengths()

  constructor(private readonly source: Source<Row>) {}

  readonly rows = computed((): Row[] => {
    const known = new Set(this.numbered.value.map(({ seqno }) => seqno))
    return merge(
      this.numbered.value,
      this.withoutId().filter(({ seqno }) => !known.has(seqno)),
    )
  })

  /** Messages that the service has not given an id yet. The last ones are still on their way to the chat server. */
  private withoutId(): Row[] {
    const waiting = [...imClient.queues.values()].flatMap((message) =>
      this.own(message, { waiting: true, position: LAST }),
    )
    return [...this.arrived.value, ...waiting]
  }

  private own(message: ImMessage, state: Pick<Said, 'waiting' | 'position' | 'saidAfter'>): Row[] {
    const { seqno, userid } = message
    const row = userid === useUserSrv().mine.id && this.source.own(message)
    return row ? [{ ...row, id: seqno, seqno, ...state } as unknown as Row] : []
  }

  /** Whether a message of this phone belongs here. */
  has = (message: ImMessage) => !!this.source.own(message)

  private async ask(minid: number, limit: number, loaded = 0) {
    const { path, about, read, isCounted } = this.source
    const body = { ...about, minid, limit, offset: isCounted ? loaded : 0 }
    const reply = await ask<{ list?: Sent[] }>(path, body, { handlesFailure: true })
    if (!succeeded(reply)) return undefined
    const { list = [] } = reply
    const first = Number(list.at(-1)?.id ?? 0)
    // A service that ignores `minid` sends the newest messages again.
    const isRepeated = minid > 0 && first >= minid
    return {
      rows: this.recognize(list.flatMap((sent) => read(sent as never))),
      first,
      ended: this.lengths.isLast(list.length, limit) || isRepeated,
    }
  }

  /**
   * Finds the messages that this talk shows already without an id, and marks them with their `seqno`. Not every
   * service sends it back, and they would appear twice.
   */
  private recognize(rows: Row[]): Row[] {
    const last = numberOf(this.numbered.value.at(-1))
    const shown = this.withoutId()
    return rows.map((row) => {
      if (row.seqno !== undefined) return row
      const id = Number(row.id) || LAST
      const content = this.source.contentOf(row)
      const index = shown.findLastIndex(
        (own) => id > (own.saidAfter ?? last) && this.source.contentOf(own) === content,
      )
      return index < 0 ? row : { ...row, seqno: shown.splice(index, 1)[0]!.seqno }
    })
  }

  private keep(rows: Row[], here = this.numbered.value) {
    const all = merge(here, rows)
    const known = new Set(all.map(({ seqno }) => seqno))
    this.arrived.value = this.arrived.value.filter(({ seqno }) => !known.has(seqno))
    // Cut now and then, and not at each message: then all rows would be drawn anew.
    const isLong = all.length > this.most + MOST
    this.numbered.value = isLong ? all.slice(-this.most) : all
    if (isLong) this.paging.ended = false
  }

  /**
   * Asks for the newest messages, and for those before them until they meet what is whole up to a number, and own
   * ones have theirs. Where too much was said in between they don't meet.
   */
  private async askBackTo(complete: number) {
    const arrived = this.arrived.value
    const rows: Row[] = []
    let before = 0
    for (let pages = 1; ; pages++) {
      const part = await this.ask(before, before ? MOST : (this.source.size ?? 20), rows.length)
      if (!part) return undefined
      const { first, ended } = part
      rows.push(...part.rows)
      const isMet = ended || first <= complete
      const known = new Set(rows.map(({ seqno }) => seqno))
      /** Said before what has come. */
      const older = arrived.filter(
        ({ seqno, saidAfter }) => !ended && saidAfter! < first && !known.has(seqno),
      )
      const isDone = isMet && !older.length
      if (isDone || !complete || pages === PAGES) return { rows, older, first, ended, isMet }
      before = first
    }
  }

  /** Brings the talk up to date. After a break some messages may be missing; else only numbers are. */
  async refresh({ isBroken = true } = {}) {
    const { paging } = this
    const asked = ++this.asked
    const last = numberOf(this.numbered.value.at(-1))
    if (isBroken) this.completeTo ??= last
    const found = await this.askBackTo(this.completeTo ?? last)
    const isNewest = asked === this.asked
    if (!found) {
      if (isNewest) paging.failed = true
      return
    }
    const { rows, older, first, ended, isMet } = found
    // A later one has begun anew, and this one must not.
    if (!isNewest && !isMet) return
    this.arrived.value = this.arrived.value.filter((row) => !older.includes(row))
    this.keep(rows, isMet ? undefined : this.numbered.value.filter((row) => numberOf(row) >= first))
    if (ended || !isMet) paging.ended = ended
    paging.loaded = true
    // What is missing since then is asked for by the later one.
    if (!isNewest) return
    paging.failed = false
    this.completeTo = undefined
  }

  /** Loads the page before the oldest message. */
  async loadOlder() {
    const { paging } = this
    if (paging.failed && !paging.loaded) return this.refresh()
    const first = numberOf(this.numbered.value[0])
    if (paging.loading || paging.ended || !first) return
    paging.loading = true
    const part = await this.ask(first, this.source.size ?? 20, this.numbered.value.length)
    paging.loading = false
    if (!part || first !== numberOf(this.numbered.value[0])) return
    this.most = this.numbered.value.length + KEPT
    this.keep(part.rows)
    paging.ended = part.ended
  }

  /** Takes a message that the chat server pushes. Without an id it is shown at once, and gets its id from the list. */
  receive(sent: Sent) {
    const rows = this.recognize(this.source.read(sent as never))
    if (sent.id) return this.keep(rows)
    const shown = new Set(this.withoutId().map(({ seqno }) => seqno))
    const unknown = rows.filter(({ seqno }) => !shown.has(seqno))
    const arrived = unknown.map((row) => {
      const seqno = row.seqno ?? randStr(8)
      return { ...row, id: seqno, seqno, ...this.nextPlace() }
    })
    this.arrived.value = [...this.arrived.value, ...arrived]
    void this.refresh({ isBroken: false })
  }

  /** Takes a message of this phone that the chat server has acknowledged. Gives whether it belongs here. */
  settle(message: ImMessage): boolean {
    const rows = this.own(message, this.nextPlace())
    this.arrived.value = [...this.arrived.value, ...rows]
    return rows.length > 0
  }

  /**
   * Where a message without an id stands. Messages that are pushed from now on are newer; those that the phone missed
   * are older.
   */
  private nextPlace() {
    const last = numberOf(this.numbered.value.at(-1))
    const position = this.completeTo === undefined ? last + 0.5 : LAST
    return { position, saidAfter: this.completeTo ?? last }
  }
}
