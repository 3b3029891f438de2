import { APIPATH } from '@/libs/config'
import { call, submit, write } from '@/libs/core'
import {
  DELETED,
  WAITING,
  type FarmConfig,
  type FarmGoods,
  type FarmGroup,
  type FarmStar,
  type FarmTotals,
  type GroupDetail,
  type ShipmentForm,
} from './farmRecord'

/** Requests of the pomelo campaign. */

const fail = '网络发送异常,请重试'

type SentConfig = Omit<FarmConfig, 'goods'> & {
  goods: Record<number, FarmGoods | null> | null
}

/**
 * Loads the goods on offer, and what the user has bought. The service sends the goods as a list or by id, and may omit
 * the totals of a user who has bought nothing.
 */
export async function loadFarm() {
  const reply = await call<{ config: SentConfig; mine?: Partial<FarmTotals> | null }>(
    APIPATH.farm_config,
    {},
    { fail },
  )
  if (!reply?.config) return undefined
  const { config, mine } = reply
  const goods = Object.values(config.goods ?? {}).filter((row) => row?.goodsid) as FarmGoods[]
  const totals = { weight: 0, lweight: 0, ltimes: 0, ...mine, goods: mine?.goods ?? {} }
  return { config: { ...config, goods }, mine: totals }
}

export async function loadStars() {
  const reply = await call<{ stars: FarmStar[] | null }>(APIPATH.farm_stars, {}, { fail })
  return reply && (reply.stars ?? [])
}

/* The response for a single star or group may omit the requested id. */

export async function loadStar(starid: string) {
  const reply = await call<{ star: Omit<FarmStar, 'starid'> & { rank: number } }>(
    APIPATH.farm_star,
    { starid },
    { fail },
  )
  return reply?.star && { ...reply.star, starid: Number(starid) }
}

export async function loadGroup(tuanid: string) {
  const reply = await call<{ datas: Omit<GroupDetail, 'id'> }>(
    APIPATH.farm_tuandetail,
    { tuanid },
    { fail: '网络出现了波动,请重试' },
  )
  const { datas } = reply ?? {}
  if (!datas) return undefined
  const sponsor = datas.sponsor ?? { nick: '已注销用户', avatar: '' }
  return { ...datas, sponsor, users: datas.users ?? [], id: Number(tuanid) }
}

export const loadOwnGroups = async () =>
  (await call<{ list: FarmGroup[] }>(APIPATH.farm_minetuans, {}, { fail }))?.list

/** Starts a group and returns its id. */
export const launchGroup = async (group: { tree: number; starid: number }) =>
  (await submit<{ id: number }>(APIPATH.farm_dotuan, group, { fail }))?.id

/** Requests a parcel, or changes one that hasn't been packed yet. */
export const saveShipment = ({ id, ...form }: ShipmentForm) =>
  id
    ? write(APIPATH.farm_doshipedit, { id, status: WAITING, ...form }, { fail })
    : write(APIPATH.farm_doship, { id, ...form }, { fail })

export const deleteShipment = (id: number) =>
  write(APIPATH.farm_doshipedit, { id, status: DELETED }, { fail })
