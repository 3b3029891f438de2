import type { Persona } from '@/areas/anonymous/anonySrv'
import { area, isOwnFile, number, refuse, text, type Body } from '../../core/area'
import { art, db, nextId, onGone, records, type UserRecord } from '../../core/db'

/** Under whom people speak without being known. Everybody has some personas of their own. */

/** Together they make a name that nobody else has. */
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
/** How many people have names before a number has to tell them apart. */
const PEOPLE = (WHERE.length * WHO.length) / EACH

const kept = records(() => ({
  personas: new Map<number, Required<Persona>[]>(),
  /** Who hides behind a number that others see. */
  writers: new Map<number, number>(),
  masks: new Map<string, number>(),
}))

/** What looks the same is the same name. */
const asSeen = (name: string) =>
  name
    .normalize('NFKC')
    .replace(/[\s\p{Cf}]/gu, '')
    .toLowerCase()

/** Whether somebody else goes by a name, as themselves or as a persona: nobody speaks in the name of others. */
export function isNameTaken(name: string, by?: UserRecord | Persona): boolean {
  const personas = [...kept.personas.values()].flat()
  return (
    db.users.some((user) => user !== by && asSeen(user.nickname) === asSeen(name)) ||
    personas.some((persona) => persona !== by && asSeen(persona.nick) === asSeen(name))
  )
}

/** The personas of a user. Nobody shares a name with somebody else, and none looks like another of the same user. */
export function personasOf({ id }: Pick<UserRecord, 'id'>): Required<Persona>[] {
  const known = kept.personas.get(id)
  if (known) return known
  // Counted by first use: a name that followed from the number of a user would lead back to them.
  const turn = nextId('speaker', 0)
  const round = Math.floor(turn / PEOPLE)
  const own = Array.from({ length: EACH }, (_, index) => {
    const place = (turn % PEOPLE) + index * PEOPLE
    const [who, emoji] = WHO[Math.floor(place / WHERE.length)]!
    const nick = `${WHERE[place % WHERE.length]}${who}${round || ''}`
    const persona = nextId('persona')
    return {
      id: persona,
      nick: isNameTaken(nick) ? `${nick}${persona}` : nick,
      avatar: art(emoji),
    }
  })
  kept.personas.set(id, own)
  return own
}

/**
 * A persona is somebody whom nobody knows: others get a number that is one for each writer and persona, and
 * leads back to the writer only here.
 */
export function maskOf(userid: number, persona: string | number): number {
  const key = `${userid}/${persona}`
  const mask = kept.masks.get(key) ?? -nextId('mask')
  kept.masks.set(key, mask)
  kept.writers.set(mask, userid)
  return mask
}

/** The user behind a number, which may be a mask. */
export const unmask = (userid: number) => kept.writers.get(userid) ?? userid

/** Who speaks: a user, and the id of the persona under which they do, 0 for none. */
export interface Speaker {
  userid: number
  persona: number
}

/** Phones say how somebody wants to be seen; it can only be as themselves or as one of their personas. */
export function speakerOf(me: UserRecord, { isanonymous, user }: Body): Speaker {
  const { nick } = (user ?? {}) as Partial<Persona>
  const isHidden = isanonymous === undefined ? nick !== me.nickname : number(isanonymous) === 1
  if (!isHidden) return { userid: me.id, persona: 0 }
  const persona = personasOf(me).find((own) => own.nick === nick) ?? refuse('请选择发言身份')
  return { userid: me.id, persona: persona.id }
}

/** A speaker as somebody sees them. */
export function seenAs({ userid, persona }: Speaker, viewer = 0) {
  const user = db.users.find(({ id }) => id === userid)!
  const face = persona && personasOf(user).find(({ id }) => id === persona)
  const { nick, avatar } = face || { nick: user.nickname, avatar: user.avatar }
  return { nick, avatar, userid: persona && viewer !== userid ? maskOf(userid, persona) : userid }
}

onGone(({ id }) => void kept.personas.delete(id))

area({
  '/starv2/anonymous/rnduser': ({ me }) => ({ users: personasOf(me) }),

  '/starv2/anonymous/setuser': ({ me, body }) => {
    const persona =
      personasOf(me).find(({ id }) => id === number(body.id)) ?? refuse('该身份不存在')
    const nick = text(body.nick).trim()
    const avatar = text(body.avatar)
    if (!nick || nick.length > 16) refuse('请输入昵称')
    if (isNameTaken(nick, persona)) refuse('该昵称已被使用，请换一个')
    Object.assign(persona, { nick, avatar: isOwnFile(avatar) ? avatar : persona.avatar })
  },
})
