import { parseAttachments } from '@/libs/core'

interface Person {
  userid: number
  nick: string
  avatar: string
}

/** A comment on an entry, or a reply. */
export interface LedgerComment {
  id: number
  /** Id of the comment that started the thread; 0 for that comment itself. */
  lineid: number
  user: Person
  /** Author of the comment that this one replies to. */
  touser?: Partial<Person>
  text: string
}

export interface Thread extends LedgerComment {
  stime: number
  /** Number of replies. */
  comments: number
  childrens: LedgerComment[]
}

/** The service sends users as JSON strings. */
type Sent<Row> = Omit<Row, 'user' | 'touser'> & { user: string; touser?: string }
export type SentThread = Sent<Omit<Thread, 'childrens'>> & { childrens?: Sent<LedgerComment>[] }

const readPeople = <Row extends { user: string; touser?: string }>(sent: Row) => ({
  ...sent,
  user: { userid: 0, nick: '', avatar: '', ...parseAttachments<Person>(sent.user) },
  touser: parseAttachments<Person>(sent.touser),
})

export const readThread = ({ childrens = [], ...thread }: SentThread): Thread => ({
  ...readPeople(thread),
  childrens: childrens.map(readPeople),
})
