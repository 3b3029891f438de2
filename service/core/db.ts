import { createHash, randomBytes, randomUUID, scryptSync, timingSafeEqual } from 'node:crypto'
import { paletteNames, type View } from '../../art/artwork'
import { emojiBody } from '../../art/icons'

/** The records of the local service, in memory and the same at every start. */

/** Who somebody is on an outside platform. */
export interface OutsideAccount {
  platform: string
  openid: string
  nickname: string
  avatar: string
}

export interface UserRecord {
  id: number
  /** Nobody else has the same nickname, phone or mailbox; the last two may be missing. */
  nickname: string
  phone: string
  email: string
  avatar: string
  /** Salt and hash; the password itself is kept nowhere. Empty for who signs in from outside only. */
  password: string
  /** Hashed as well, by the key of the security question. */
  answers: Record<string, string>
  links: OutsideAccount[]
}

/** Hashes a secret with a salt of its own. */
export function hashSecret(secret: string): string {
  const salt = randomBytes(12)
  return `${salt.toString('hex')}:${scryptSync(secret, salt, 32, { N: 1024 }).toString('hex')}`
}

export function isSecret(secret: string, hashed: string): boolean {
  const [salt = '', hash = ''] = hashed.split(':')
  const given = scryptSync(secret, Buffer.from(salt, 'hex'), 32, { N: 1024 })
  return hash.length === 64 && timingSafeEqual(given, Buffer.from(hash, 'hex'))
}

/**
 * The address of a sample picture: a gradient with an emoji, drawn when it is asked for. Its colours follow
 * from the record, or from the emoji alone. What somebody has taken themselves has a view.
 */
export function art(emoji: string, size = '320x320', record?: number, view?: View): string {
  // A name without a drawing is told at the start, not by a hole on some screen.
  emojiBody(emoji)
  const colors = record === undefined ? '' : `-${paletteNames[record % paletteNames.length]}`
  return `/upfile/art/${emoji}/${size}${colors}${view ? `-${view}` : ''}.webp`
}

/** An advert picture with its headline. */
export const poster = (emoji: string, size: string, headline: string, line = '') =>
  `${art(emoji, size).replace('webp', 'svg')}?title=${encodeURIComponent(headline)}&line=${encodeURIComponent(line)}`

/** Ids that count up, apart for each kind of record. */
const lastIds = new Map<string, number>()
const samples: (() => void)[] = []

/** The records of an area. They are made anew when the service is reset, as at its start. */
export function records<Records extends object>(make: () => Records): Records {
  const kept = make()
  samples.push(() => Object.assign(kept, make()))
  return kept
}

/** Brings all records back to what they were at the start. */
export function resetRecords() {
  lastIds.clear()
  samples.forEach((make) => make())
}

export function nextId(kind: string, first = 1): number {
  const id = (lastIds.get(kind) ?? first - 1) + 1
  lastIds.set(kind, id)
  return id
}

/** The id of the first sample user. The next ones follow it. */
export const FIRST_USER = 10086201

export const newUser = (known: Partial<UserRecord> & { nickname: string }): UserRecord => ({
  id: nextId('user', FIRST_USER),
  phone: '',
  email: '',
  avatar: '',
  password: '',
  answers: {},
  links: [],
  ...known,
})

const password = hashSecret('zelvo123')
const answers = { 0: hashSecret('小雨'), 1: hashSecret('年糕'), 2: hashSecret('杭州') }

const user = (nickname: string, emoji: string, phone: string, more?: Partial<UserRecord>) =>
  newUser({ nickname, avatar: art(emoji), phone, password, ...more })

export const db = records(() => ({
  users: [
    user('小满', 'cat-face', '13800000001', { email: 'xiaoman@zelvo.example', answers }),
    user('一只栗子', 'chestnut', '13800000002'),
    user('林夏应援站', 'sunflower', '13800000003'),
    user('林夏的小行星', 'ringed-planet', '13800000004'),
    user('阿柚', 'tangerine', '13800000005'),
    user('北北', 'penguin', '13800000006'),
    newUser({
      nickname: '拾光',
      avatar: art('camera'),
      links: [{ platform: 'weixin', openid: 'sample', nickname: '拾光', avatar: art('camera') }],
    }),
    newUser({ nickname: '周屿的岛', avatar: art('desert-island') }),
    user('青提', 'grapes', '13800000011'),
    user('阿海', 'spouting-whale', '13800000012'),
    user('小林同学', 'notebook', '13800000013'),
    newUser({ nickname: '林夏全国后援会', avatar: art('classical-building') }),
    newUser({ nickname: '夏日来信', avatar: art('love-letter') }),
  ],
  /** User ids by token. */
  sessions: new Map<string, number>(),
  /** Uploaded files by path. */
  files: new Map<string, { type: string; bytes: Uint8Array<ArrayBuffer> }>(),
}))

/** Signs a user in and gives the token. */
export function openSession({ id }: UserRecord): string {
  const token = createHash('sha256').update(randomUUID()).digest('hex')
  db.sessions.set(token, id)
  return token
}

/** Signs a user out everywhere, or everywhere else. */
export function endSessions({ id }: UserRecord, but?: string) {
  for (const [token, userid] of db.sessions) {
    if (userid === id && token !== but) db.sessions.delete(token)
  }
}

/** A user as others see them. Who is not there has no name. */
export function publicProfile(userid: number) {
  const { nickname = '', avatar = '' } = db.users.find(({ id }) => id === userid) ?? {}
  return { userid, nick: nickname, avatar }
}

/** For sample data: who has this name. */
export const idOf = (name: string) => db.users.find(({ nickname }) => nickname === name)!.id

const obstacles: ((leaving: UserRecord) => void)[] = []

/** Refuses with the reason when somebody can't delete their account yet, such as for money in their wallet. */
export const beforeAccountDeletion = (check: (leaving: UserRecord) => void) =>
  void obstacles.push(check)

export const checkFree = (leaving: UserRecord) => obstacles.forEach((check) => check(leaving))

const partings: ((gone: UserRecord) => void)[] = []

/** What an area forgets when somebody deletes their account. */
export const onAccountDeletion = (forget: (gone: UserRecord) => void) => void partings.push(forget)

/**
 * Deletes an account. Its record stays without a name, so that what others see of it still loads: a
 * question, an order, a follower.
 */
export function deleteAccount(user: UserRecord) {
  endSessions(user)
  partings.forEach((forget) => forget(user))
  const nothing = { phone: '', email: '', avatar: '', password: '', answers: {}, links: [] }
  Object.assign(user, { nickname: '已注销用户', ...nothing })
}

/** Nobody can sign in with this account any more. */
export const isGone = ({ phone, email, links }: UserRecord) => !phone && !email && !links.length

export const userOf = (token: string) => {
  const id = db.sessions.get(token)
  return db.users.find((record) => record.id === id)
}
