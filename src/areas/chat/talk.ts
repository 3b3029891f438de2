import { computed, reactive, shallowRef } from 'vue'
import { ask, randStr, succeeded } from '@/libs/core'
import { PageLengths } from '@/state/loads'
import { useUserSrv } from '@/state/userSrv'
import { imClient, type ImMessage } from './imClient'

/** A message in a chat. */
export interface ChatEntry {
  /** The service's id, which grows with each message. Until it is known, the sequence number from this phone. */
  id: number | string
  /** Sequence number from the author's phone. */
  seqno?: string
  /** The chat server has not acknowledged the message yet. */
  waiting?: boolean
  /** Sort position among the ids of other messages, until this one has an id. */
  position?: number
  /** The message will get an id greater than this one. */
  saidAfter?: number
}

/** A message as the service sends it or the chat server pushes it. */
export type Sent = { id?: number; [field: string]: unknown }

interface Source<Row extends ChatEntry> {
  path: string
  /** Request parameters that identify the chat. */
  about: object
  /** Number of rows on the first page. */
  size?: number
  /** Parses a message. Returns an empty list if it is invalid. */
  read: (sent: never) => Row[]
  /** Converts a message from this phone. Returns undefined if it belongs to another chat. */
  own: (message: ImMessage) => Omit<Row, 'id'> | undefined
  /** Author and content. They identify messages that the service sends without `seqno`. */
  contentOf: (row: Row) => string
  /** Requests contain the number of loaded messages, and whether they ask for a further page. */
  isCounted?: boolean
}

/** Maximum number of rows per request. */
const MOST = 100
/** If the user has missed more pages than this, only the latest messages are kept. */
const PAGES = 6
/** Number of messages to keep while new ones arrive for hours. */
const KEPT = 500

/** Sort position after all messages with an id. */
const LAST = Number.MAX_SAFE_INTEGER

const numberOf = (row?: ChatEntry) => row?.position ?? Number(row?.id ?? 0)

/** Merges and sorts rows. Each id appears once, and existing rows stay the same objects. */
function merge<Row extends ChatEntry>(here: Row[], others: Row[]): Row[] {
  const all = new Map([...others, ...here].map((row) => [row.id, row]))
  return [...all.values()].sort((one, other) => numberOf(one) - numberOf(other))
}

/**
 * The messages of a chat, oldest first and each only once. Messages from the service are sorted by id, no matter how
 * often or in which way they arrive. Messages from this phone come last until they have been delivered.
 */
export class Talk<Row extends ChatEntry> {
  readonly paging = reactive({ loading: false, loaded: false, failed: false, ended: false })
  private readonly numbered = shallowRef<Row[]>([])
  /** Messages that have reached the chat server, but whose ids are not known yet. */
  private readonly arrived = shallowRef<Row[]>([])
  /** No message is missing up to this id. Undefined if the chat is complete. */
  private completeTo?: number
  private asked = 0
  private most = KEPT
  private readonly lengths = new PageLengths()

  constructor(private readonly source: Source<Row>) {}

  readonly rows = computed(() => merge(this.numbered.value, this.withoutId()))

  /** Messages without an id, in the order in which they were written. The last ones have not reached the chat server. */
  private withoutId(): Row[] {
    const waiting = [...imClient.queues.values()].flatMap((message) =>
      this.own(message, { waiting: true, position: LAST }),
    )
    const known = new Set(this.numbered.value.map(({ seqno }) => seqno))
    return [...this.arrived.value, ...waiting].filter(({ seqno }) => !known.has(seqno))
  }

  private own(
    message: ImMessage,
    state: Pick<ChatEntry, 'waiting' | 'position' | 'saidAfter'>,
  ): Row[] {
    const { seqno, userid } = message
    const row = userid === useUserSrv().mine.id && this.source.own(message)
    return row ? [{ ...row, id: seqno, seqno, ...state } as unknown as Row] : []
  }

  /** Whether a message from this phone belongs to this chat. */
  has = (message: ImMessage) => !!this.source.own(message)

  private async ask(minid: number, limit: number, loaded = 0) {
    const { path, about, read, isCounted } = this.source
    const place = isCounted ? { offset: loaded, ismore: minid > 0 } : { offset: 0 }
    const body = { ...about, minid, limit, ...place }
    const reply = await ask<{ list?: Sent[] }>(path, body, { handlesFailure: true })
    if (!succeeded(reply)) return undefined
    const { list = [] } = reply
    const first = list.at(-1)?.id ?? 0
    // A service that ignores `minid` sends the newest messages again.
    const isRepeated = minid > 0 && first >= minid
    return {
      rows: list.flatMap((sent) => read(sent as never)),
      first,
      ended: this.lengths.isLast(list.length, limit) || isRepeated,
    }
  }

  /**
   * Finds the messages that the chat already shows without an id, and gives them the `seqno` of the shown ones. Not every
   * service returns the `seqno`, and without it they would appear twice. Author and text identify a message. Several
   * messages may have the same text, so their order counts, too:
   * - A message that has its id keeps it.
   * - Of the others, the oldest one gets the lowest new id.
   * - An id that was known when a message was written belongs to an earlier one.
   *
   * The rows are sorted from the newest to the oldest.
   */
  private recognize(rows: Row[]): Row[] {
    const last = numberOf(this.numbered.value.at(-1))
    const numbered = new Map(this.numbered.value.map((row) => [row.id, row]))
    const shown = this.withoutId()
    return [...rows].reverse().map((row) => {
      const known = numbered.get(row.id)
      if (known || row.seqno !== undefined) return known ?? row
      const id = Number(row.id) || LAST
      const content = this.source.contentOf(row)
      const index = shown.findIndex(
        (own) => id > (own.saidAfter ?? last) && this.source.contentOf(own) === content,
      )
      return index < 0 ? row : { ...row, seqno: shown.splice(index, 1)[0]!.seqno }
    })
  }

  private keep(rows: Row[], here = this.numbered.value) {
    const all = merge(here, rows)
    const known = new Set(all.map(({ seqno }) => seqno))
    this.arrived.value = this.arrived.value.filter(({ seqno }) => !known.has(seqno))
    // Trim the list only now and then, because trimming renders all rows again.
    const isLong = all.length > this.most + MOST
    this.numbered.value = isLong ? all.slice(-this.most) : all
    if (isLong) this.paging.ended = false
  }

  /**
   * Loads the latest messages, and earlier pages until nothing is missing and all own messages have their ids. Stops
   * after `PAGES` pages.
   */
  private async askBackTo(complete: number) {
    const arrived = this.arrived.value
    const loaded: Row[] = []
    let before = 0
    for (let pages = 1; ; pages++) {
      const part = await this.ask(before, before ? MOST : (this.source.size ?? 20), loaded.length)
      if (!part) return undefined
      const { first, ended } = part
      loaded.push(...part.rows)
      const rows = this.recognize(loaded)
      const isMet = ended || first <= complete
      const known = new Set(rows.map(({ seqno }) => seqno))
      /** Messages without an id that are older than the loaded pages. */
      const older = arrived.filter(
        ({ seqno, saidAfter }) => !ended && saidAfter! < first && !known.has(seqno),
      )
      const isDone = isMet && !older.length
      if (isDone || !complete || pages === PAGES) return { rows, older, first, ended, isMet }
      before = first
    }
  }

  /**
   * Loads new messages. After a lost connection, any message may be missing. With `isBroken: false`, only the ids of
   * shown messages are. Returns whether a loaded chat has got newer messages.
   */
  async refresh({ isBroken = true } = {}): Promise<boolean> {
    const { paging } = this
    const { loaded } = paging
    const asked = ++this.asked
    const last = numberOf(this.numbered.value.at(-1))
    if (isBroken) this.completeTo ??= last
    const found = await this.askBackTo(this.completeTo ?? last)
    const isNewest = asked === this.asked
    if (!found) {
      if (isNewest) paging.failed = true
      return false
    }
    const { rows, older, first, ended, isMet } = found
    // A later refresh has already replaced the messages by the latest ones.
    if (!isNewest && !isMet) return false
    // Messages that the latest list does not contain yet are newer than all that it contains.
    const position = numberOf(rows.at(-1)) + 0.5
    for (const row of this.arrived.value) row.position = Math.max(row.position!, position)
    this.arrived.value = this.arrived.value.filter((row) => !older.includes(row))
    this.keep(rows, isMet ? undefined : this.numbered.value.filter((row) => numberOf(row) >= first))
    if (ended || !isMet) paging.ended = ended
    paging.loaded = true
    // The later refresh loads what was missed since.
    if (isNewest) {
      paging.failed = false
      this.completeTo = undefined
    }
    return loaded && numberOf(rows.at(-1)) > last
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

  /** Adds a message that the chat server pushes. Without an id it is shown at once, and gets its id from the list. */
  receive(sent: Sent) {
    const rows = this.recognize(this.source.read(sent as never))
    if (sent.id) return this.keep(rows)
    const shown = new Set(this.withoutId().map(({ seqno }) => seqno))
    // The list may have brought the message already. If it is a new one with the text of an earlier one, the list brings
    // it in a moment.
    const recent = new Set(this.numbered.value.slice(-MOST).map(this.source.contentOf))
    const unknown = rows.filter(
      (row) => !shown.has(row.seqno) && !recent.has(this.source.contentOf(row)),
    )
    const arrived = unknown.map((row) => {
      const seqno = row.seqno ?? randStr(8)
      return { ...row, id: seqno, seqno, ...this.nextPlace() }
    })
    this.arrived.value = [...this.arrived.value, ...arrived]
    void this.refresh({ isBroken: false })
  }

  /** Adds a message from this phone that the chat server has acknowledged. Returns whether it belongs to this chat. */
  settle(message: ImMessage): boolean {
    const rows = this.own(message, this.nextPlace())
    this.arrived.value = [...this.arrived.value, ...rows]
    return rows.length > 0
  }

  /**
   * Returns the position of a message without an id, after the earlier ones. Messages that are pushed from now on are
   * newer, and those that the phone has missed are older.
   */
  private nextPlace() {
    const last = numberOf(this.numbered.value.at(-1))
    const before = this.arrived.value.at(-1)?.position ?? 0
    const position = this.completeTo === undefined ? Math.max(last + 0.5, before) : LAST
    return { position, saidAfter: this.completeTo ?? last }
  }
}
