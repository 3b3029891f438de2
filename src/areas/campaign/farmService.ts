import { useRows } from '@/components/lists/useRows'
import { APIPATH } from '@/libs/config'
import { call, submit, write } from '@/libs/core'
import { withDefaults } from '@/libs/withDefaults'
import {
  DELETED,
  nameOfGoods,
  OPEN,
  WAITING,
  type Farm,
  type FarmAddress,
  type FarmConfig,
  type FarmGoods,
  type FarmGroup,
  type FarmStar,
  type FarmTotals,
  type GroupDetail,
  type Shipment,
  type ShipmentForm,
} from './farmRecord'
import { withStar } from './namedStar'

/** Requests of the pomelo campaign. */

const fail = '网络发送异常,请重试'

interface SentFarm {
  /** The goods come as a list or by id. */
  config?: Partial<Omit<FarmConfig, 'goods'>> & { goods?: Record<number, Partial<FarmGoods>> }
  /** Missing if the user has bought nothing. */
  mine?: Partial<FarmTotals>
}

/** Loads the goods on sale, and what the user has bought. The service may omit any part of both. */
export async function loadFarm(): Promise<Farm | undefined> {
  const reply = await call<SentFarm>(APIPATH.farm_config, {}, { fail })
  if (!reply) return undefined
  const { config, mine } = reply
  return {
    config: {
      ...withDefaults(config, { treeWeight: 0, citys: {} }),
      txparty: fullAddress(config?.txparty),
      goods: Object.values(config?.goods ?? {}).flatMap(offered),
    },
    mine: withDefaults(mine, { weight: 0, lweight: 0, ltimes: 0, goods: {} }),
  }
}

/** Returns the goods in a list, which is empty if they have no price. Only the service knows a missing stock. */
function offered(sent?: Partial<FarmGoods>): FarmGoods[] {
  const { goodsid, price } = sent ?? {}
  if (!goodsid || !price) return []
  const shown = { name: nameOfGoods(goodsid), desc: '', src: '' }
  const stock = { weight: 0, ttlweight: Infinity, saleweight: 0 }
  return [{ ...withDefaults(sent, { ...shown, ...stock }), goodsid, price }]
}

/** Returns the address of a parcel with all fields. Old parcels lack some. */
const fullAddress = (sent?: Partial<FarmAddress>): FarmAddress =>
  withDefaults(sent, { name: '', tel: '', citykey: '', city: '', address: '', issend: 0 })

/** Returns the list of the user's parcels. */
export const useShipments = () =>
  useRows<Shipment>(APIPATH.farm_ships, {
    shape: (row) => ({
      ...row,
      status: row.status ?? WAITING,
      attchs: fullAddress(row.attchs),
    }),
  })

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
  return {
    ...withStar(datas),
    status: datas.status ?? OPEN,
    sponsor: datas.sponsor ?? { nick: '已注销用户', avatar: '' },
    users: datas.users ?? [],
    id: Number(tuanid),
  }
}

/** Returns the list of the groups that the user has launched. */
export const useOwnGroups = () =>
  useRows<FarmGroup>(APIPATH.farm_minetuans, { onePage: true, shape: withStar })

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
