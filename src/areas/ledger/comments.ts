import { parseAttachments } from '@/libs/core'

interface Person {
  userid: number
  nick: string
  avatar: string
}

/** Something said about an entry, or answered to it. */
export interface Said {
  id: number
  /** The comment that began its thread; 0 for that one itself. */
  lineid: number
  user: Person
  /** Who is answered. */
  touser?: Partial<Person>
  text: string
}

export interface Thread extends Said {
  stime: number
  /** How many answers there are. */
  comments: number
  childrens: Said[]
}

/** People come as JSON text. */
type Sent<Row> = Omit<Row, 'user' | 'touser'> & { user: string; touser?: string }
export type SentThread = Sent<Omit<Thread, 'childrens'>> & { childrens?: Sent<Said>[] }

const readPeople = <Row extends { user: string; touser?: string }>(sent: Row) => ({
  ...sent,
  user: { userid: 0, nick: '', avatar: '', ...parseAttachments<Person>(sent.user) },
  touser: parseAttachments<Person>(sent.touser),
})

export const readThread = ({ childrens = [], ...thread }: SentThread): Thread => ({
  ...readPeople(thread),
  childrens: childrens.map(readPeople),
})
