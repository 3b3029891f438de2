import { createHash, randomBytes, randomUUID, scryptSync, timingSafeEqual } from 'node:crypto'
import { paletteNames, type View } from '../../art/artwork'
import { emojiBody } from '../../art/icons'

/** The local service keeps its records in memory. They are the same at every start. */

/** A user's account on an outside platform. */
export interface OutsideAccount {
  platform: string
  openid: string
  nickname: string
  avatar: string
}

export interface UserRecord {
  id: number
  /** Nickname, phone and email are unique. Phone and email may be empty. */
  nickname: string
  phone: string
  email: string
  avatar: string
  /** Salt and hash. Empty if the user only signs in through an outside platform. */
  password: string
  /** Hashed answers by the key of the security question. */
  answers: Record<string, string>
  links: OutsideAccount[]
}

/** Hashes a secret with a new salt. */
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
 * Returns the address of a sample picture: an emoji on a gradient, drawn on request. The record, or the emoji alone,
 * determines the colours. `view` makes the picture look like a user's own photo.
 */
export function art(emoji: string, size = '320x320', record?: number, view?: View): string {
  // An unknown emoji throws at the start, instead of leaving a broken picture on some screen.
  emojiBody(emoji)
  const colors = record === undefined ? '' : `-${paletteNames[record % paletteNames.length]}`
  return `/upfile/art/${emoji}/${size}${colors}${view ? `-${view}` : ''}.webp`
}

/** Returns the address of an advert picture with its headline. */
export const poster = (emoji: string, size: string, headline: string, line = '') =>
  `${art(emoji, size).replace('webp', 'svg')}?title=${encodeURIComponent(headline)}&line=${encodeURIComponent(line)}`

/** The last id of each kind of record. */
const lastIds = new Map<string, number>()
const samples: (() => void)[] = []

/** Creates the records of an area, and creates them again when the service is reset. */
export function records<Records extends object>(make: () => Records): Records {
  const kept = make()
  samples.push(() => Object.assign(kept, make()))
  return kept
}

/** Resets all records to the sample data. */
export function resetRecords() {
  lastIds.clear()
  samples.forEach((make) => make())
}

export function nextId(kind: string, first = 1): number {
  const id = (lastIds.get(kind) ?? first - 1) + 1
  lastIds.set(kind, id)
  return id
}

/** The id of the first sample user. The ids of the other users follow it. */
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

/** Signs a user in and returns the token. */
export function openSession({ id }: UserRecord): string {
  const token = createHash('sha256').update(randomUUID()).digest('hex')
  db.sessions.set(token, id)
  return token
}

/** Signs a user out everywhere, except in the session with the token `but`. */
export function endSessions({ id }: UserRecord, but?: string) {
  for (const [token, userid] of db.sessions) {
    if (userid === id && token !== but) db.sessions.delete(token)
  }
}

/** Returns a user as others see them. An unknown user has an empty name. */
export function publicProfile(userid: number) {
  const { nickname = '', avatar = '' } = db.users.find(({ id }) => id === userid) ?? {}
  return { userid, nick: nickname, avatar }
}

/** Returns the id of a sample user by nickname. */
export const idOf = (name: string) => db.users.find(({ nickname }) => nickname === name)!.id

const obstacles: ((leaving: UserRecord) => void)[] = []

/**
 * Registers a check that runs before an account is deleted. It refuses with the reason, such as money left in the
 * wallet.
 */
export const beforeAccountDeletion = (check: (leaving: UserRecord) => void) =>
  void obstacles.push(check)

export const requireDeletable = (leaving: UserRecord) =>
  obstacles.forEach((check) => check(leaving))

const partings: ((gone: UserRecord) => void)[] = []

/** Registers a handler that removes an area's data when a user deletes their account. */
export const onAccountDeletion = (forget: (gone: UserRecord) => void) => void partings.push(forget)

/**
 * Deletes an account. The record stays, without personal data, because other users' pages still refer to it: in
 * questions, orders and lists of followers.
 */
export function deleteAccount(user: UserRecord) {
  endSessions(user)
  partings.forEach((forget) => forget(user))
  const nothing = { phone: '', email: '', avatar: '', password: '', answers: {}, links: [] }
  Object.assign(user, { nickname: '已注销用户', ...nothing })
}

/** Whether the account is deleted: nobody can sign in with it any more. */
export const isDeletedAccount = ({ phone, email, links }: UserRecord) =>
  !phone && !email && !links.length

export const userOf = (token: string) => {
  const id = db.sessions.get(token)
  return db.users.find((record) => record.id === id)
}
