import type { APIPATH, UNCALLED } from '@/libs/config'
import { account } from './account'
import { anonymous } from './anonymous'
import { campaign } from './campaign'
import { charity } from './charity'
import { chat } from './chat'
import { core } from './core'
import { daily } from './daily'
import { funding } from './funding'
import { goodsStation } from './goodsStation'
import { help } from './help'
import { home } from './home'
import { identity } from './identity'
import { ledger } from './ledger'
import { mall } from './mall'
import { market } from './market'
import { news } from './news'
import { order } from './order'
import { plaza } from './plaza'
import { radio } from './radio'
import { resource } from './resource'
import { skill } from './skill'
import { star } from './star'
import { starshow } from './starshow'
import { station } from './station'
import { study } from './study'
import { user } from './user'

type Called = Exclude<keyof typeof APIPATH, keyof typeof UNCALLED>
type Path = (typeof APIPATH)[Called]

/**
 * The fields of a request and of its response. Only some requests have a field with a question mark, such as `query?`.
 * `list[id user{nick}]` is a list of records, each with a user. The content of a field without brackets is not restricted.
 */
type Call = [sends: string, gives: string]

export type Calls = { [path in Path]?: Call }

/** Fields of every request, and `ismore` of those for a page of a list. */
export const COMMON = 'requestTime _version_ pf __os ismore'

/**
 * Everything that the app and the remote service have agreed to send each other. Every response also has a `code`. If it
 * is not 0, the service has refused the request, and `msg` says why.
 */
export const contract: Record<Path, Call> = {
  ...account,
  ...anonymous,
  ...campaign,
  ...charity,
  ...chat,
  ...core,
  ...daily,
  ...funding,
  ...goodsStation,
  ...help,
  ...home,
  ...identity,
  ...ledger,
  ...mall,
  ...market,
  ...news,
  ...order,
  ...plaza,
  ...radio,
  ...resource,
  ...skill,
  ...star,
  ...starshow,
  ...station,
  ...study,
  ...user,
}
