import { randomInt } from 'node:crypto'
import type { Persona } from '@/areas/anonymous/anonySrv'
import { area, isOwnFile, number, refuse, text, type Body } from '../../core/area'
import { art, db, nextId, onAccountDeletion, records, type UserRecord } from '../../core/db'
import { isSameName, nameFrom } from '../account/sameName'
import { headedBy, isReservedName, NAME_RESERVED } from '../station/stations'

/** Personas are names under which users write anonymously. Every user has several of their own. */

/** A persona's name combines a place with a thing. Each combination is unique. */
const WHERE = [
  '月亮背面',
  '末班车上',
  '第三排',
  '凌晨四点',
  '没有网',
  '靠窗',
  '海边',
  '楼顶',
  '雨后',
  '散场后',
  '天台',
  '最后一排',
  '隔壁桌',
  '日落前',
  '二楼',
  '橘子味',
  '转角',
  '没睡醒',
  '信号塔下',
  '下雨天',
]
const WHO = [
  ['的人', 'crescent-moon'],
  ['的汽水', 'cup-with-straw'],
  ['的票根', 'ticket'],
  ['的灯牌', 'light-bulb'],
  ['的猫', 'cat'],
  ['的气球', 'balloon'],
] as const
const EACH = 5

/** Assigns all names to the sample users in a fixed order, so that they are the same at every start. */
function samplePersonas(turn: number): Required<Persona>[] {
  const people = (WHERE.length * WHO.length) / EACH
  return Array.from({ length: EACH }, (_, index) => {
    const place = turn + index * people
    const [who, emoji] = WHO[Math.floor(place / WHERE.length)]!
    return {
      id: nextId('persona'),
      nick: `${WHERE[place % WHERE.length]}${who}`,
      avatar: art(emoji),
    }
  })
}

const kept = records(() => ({
  personas: new Map(db.users.map(({ id }, turn) => [id, samplePersonas(turn)])),
  /** User ids by mask, the number that other users see. */
  writers: new Map<number, number>(),
  masks: new Map<string, number>(),
}))

/** Whether another user or persona already has this name. */
export function isNameTaken(name: string, by?: UserRecord | Persona): boolean {
  const personas = [...kept.personas.values()].flat()
  return (
    db.users.some((user) => user !== by && isSameName(user.nickname, name)) ||
    personas.some((persona) => persona !== by && isSameName(persona.nick, name))
  )
}

/**
 * Returns why a user can't take a name: it would impersonate somebody else. The current name is always allowed, because
 * a star or station may have got the same name later.
 */
export function nameObstacle(name: string, by?: UserRecord | Persona): string | undefined {
  if (isSameName(name, '')) return '请输入昵称'
  if (by && name === ('nickname' in by ? by.nickname : by.nick)) return undefined
  if (isNameTaken(name, by)) return '昵称已被使用,请更换'
  // The head of a station may use its name.
  const own = by && 'nickname' in by ? headedBy(by.id) : undefined
  return isReservedName(name, own) ? NAME_RESERVED : undefined
}

/** Returns an unused name. If a plain one is taken, it gets a number with one more digit after each attempt. */
function freeName(who: string): string {
  for (let least = 1; ; least *= 10) {
    const place = WHERE[randomInt(WHERE.length)]
    const nick = `${place}${who}${least > 1 ? randomInt(least, least * 10) : ''}`
    if (!isNameTaken(nick)) return nick
  }
}

/**
 * Returns the personas of a user, all with different things in their names. New ones are random, because a rule would
 * reveal the user and their other personas.
 */
export function personasOf({ id }: Pick<UserRecord, 'id'>): Required<Persona>[] {
  const known = kept.personas.get(id)
  if (known) return known
  const kinds = [...WHO]
  const own = Array.from({ length: EACH }, () => {
    const [[who, emoji]] = kinds.splice(randomInt(kinds.length), 1) as [(typeof WHO)[number]]
    return { id: nextId('persona'), nick: freeName(who), avatar: art(emoji) }
  })
  kept.personas.set(id, own)
  return own
}

/**
 * Returns the number that other users see instead of the user id. Each persona has its own, and only the service can
 * trace it back to the user.
 */
export function maskOf(userid: number, persona: string | number): number {
  const key = `${userid}/${persona}`
  const mask = kept.masks.get(key) ?? -nextId('mask')
  kept.masks.set(key, mask)
  kept.writers.set(mask, userid)
  return mask
}

/** Returns the user id behind a mask. Other ids stay the same. */
export const unmask = (userid: number) => kept.writers.get(userid) ?? userid

/** An author: the user, and the id of the persona that they use, or 0 for their own name. */
export interface Speaker {
  userid: number
  persona: number
}

/** Returns the author that the request selects. Only the user's own name and personas are allowed. */
export function speakerOf(me: UserRecord, { isanonymous, user }: Body): Speaker {
  const { nick } = (user ?? {}) as Partial<Persona>
  const isHidden = isanonymous === undefined ? nick !== me.nickname : number(isanonymous) === 1
  if (!isHidden) return { userid: me.id, persona: 0 }
  const persona = personasOf(me).find((own) => own.nick === nick) ?? refuse('请选择发言身份')
  return { userid: me.id, persona: persona.id }
}

/** Returns the name, picture and number of an author as the viewer sees them. */
export function seenAs({ userid, persona }: Speaker, viewer = 0) {
  const user = db.users.find(({ id }) => id === userid)!
  const face = persona && personasOf(user).find(({ id }) => id === persona)
  const { nick, avatar } = face || { nick: user.nickname, avatar: user.avatar }
  return { nick, avatar, userid: persona && viewer !== userid ? maskOf(userid, persona) : userid }
}

onAccountDeletion(({ id }) => void kept.personas.delete(id))

area({
  '/starv2/anonymous/rnduser': ({ me }) => ({ users: personasOf(me) }),

  '/starv2/anonymous/setuser': ({ me, body }) => {
    const persona =
      personasOf(me).find(({ id }) => id === number(body.id)) ?? refuse('该身份不存在')
    const nick = nameFrom(body.nick)
    const avatar = text(body.avatar)
    if (!nick || nick.length > 16) refuse('请输入昵称')
    const obstacle = nameObstacle(nick, persona)
    if (obstacle) refuse(obstacle)
    Object.assign(persona, { nick, avatar: isOwnFile(avatar) ? avatar : persona.avatar })
  },
})
