/*
 * Keeps one list of five sample personas, each a name with a picture, and returns the whole list
 * on request; `personasOf` ignores its argument, so the result is the same for every user.
 */
import type { Persona } from '@/areas/anonymous/anonySrv'
import { area } from '../../core/area'
import { art, records, type UserRecord } from '../../core/db'

const persona = (nick: string, emoji: string): Persona => ({ nick, avatar: art(emoji) })

const community = records(() => ({
  personas: [
    persona('月亮背面的人', 'crescent-moon'),
    persona('不愿具名的汽水', 'cup-with-straw'),
    persona('第三排左数第二个', 'ticket'),
    persona('匿名灯牌', 'light-bulb'),
    persona('今天也没睡醒', 'sleeping-face'),
  ],
}))

/** Under whom a user can speak without being known. */
export const personasOf = (_: UserRecord): Persona[] => community.personas

area({
  '/starv2/anonymous/rnduser': ({ me }) => ({ users: personasOf(me) }),
})
