/*
 * Lets fans request parcels for the pomelos they bought and lets staff pack and send them. What a
 * user can still request is not stored but computed from purchases minus parcels, so requests,
 * changes, deletions and refunds all rest on the same count. A parcel goes from waiting to packed
 * to sent, and its owner can change it in the first state only. Deleting an account is refused
 * until the bought weight has been sent.
 */
import { KIND } from '@/areas/order/orderRecord'
import {
  addressRules,
  DELETED,
  NO_MORE,
  PACKED,
  SENT,
  WAITING,
  type FarmAddress,
  type FarmTotals,
  type Shipment,
} from '@/areas/campaign/farmRecord'
import { VCheck, VError } from '@/libs/validator'
import { area, number, page, refuse, text, type Body } from '../../core/area'
import { config, provinceName } from '../../core/config'
import { beforeAccountDeletion, db, nextId, onAccountDeletion, records } from '../../core/db'
import { byId, onCorrectedForm } from '../../core/once'
import { addDesk } from '../../core/operator'
import { sendParcel } from '../../core/parcels'
import { notifyUsers, NOTICES } from '../order/news'
import { onOrders } from '../order/orders'
import { sampleAddress } from '../user/addresses'
import { goodsOnSale, TREE_WEIGHT, whole } from './pomelos'
import { goodsidOf, pomeloOf, pomelos, portionsOf, purchases, sumWeight } from './pomeloSales'

/** Parcels with pomelos that fans have bought. A requested parcel reserves its portions at once. */

interface StoredShipment extends Shipment {
  /**
   * The owner, who is compared in each lookup made for a user.
   */
  userid: number
}

const { citys } = config.address

/**
 * Parcels to the party branch share this one object, so changing a field of a parcel's attchs in
 * place would change it for the others too.
 */
const PARTY_BRANCH: FarmAddress = {
  name: '柚香村党支部',
  tel: '0598-6600123',
  citykey: Object.keys(citys).find((key) => citys[key] === '福建')!,
  city: '三明市大田县',
  address: '柚香村 1 号党群服务中心',
  issend: 1,
}

/**
 * The given fields are spread last and override the defaults, including the computed weight. For
 * goods of 5 per portion, an nsize of 3 gives a weight of 15.
 */
const parcel = (
  userid: number,
  fields: Pick<Shipment, 'goodsid' | 'nsize' | 'attchs'> & Partial<Shipment>,
): StoredShipment => ({
  id: nextId('farmShipment'),
  userid,
  weight: fields.nsize * pomeloOf(fields.goodsid).weight,
  status: WAITING,
  shipno: '',
  shipname: '',
  ...fields,
})

/**
 * One parcel in each state for the first user, together reserving 1 + 1 + 2 = 4 portions of goods
 * 1.
 */
function sampleShipments(): StoredShipment[] {
  const { id } = db.users[0]!
  const { name, tel, citykey = '', city, address } = sampleAddress(id)
  const home: FarmAddress = { name, tel, citykey, city, address, issend: 0 }
  const shipno = 'SF1398220416'
  return [
    parcel(id, { goodsid: 1, nsize: 1, attchs: home }),
    parcel(id, { goodsid: 1, nsize: 1, attchs: PARTY_BRANCH, status: PACKED }),
    parcel(id, {
      goodsid: 1,
      nsize: 2,
      attchs: home,
      status: SENT,
      shipno,
      shipname: sendParcel('shunfeng', shipno),
    }),
  ]
}

const kept = records(() => ({
  /** The newest first. */
  shipments: sampleShipments(),
}))

onAccountDeletion(({ id }) => {
  kept.shipments = kept.shipments.filter(({ userid }) => userid !== id)
})

/** Returns the number of a user's portions that aren't in any parcel yet. */
function unsent(userid: number, goodsid: number): number {
  // Parcels count whatever their status. With purchases of 6 and 4 portions and parcels of 3 and
  // 2, 10 - 5 = 5 are left. Removing a parcel frees its portions without further bookkeeping.
  const bought = purchases({ userid }).filter((order) => goodsidOf(order) === goodsid)
  const taken = kept.shipments.filter((row) => row.userid === userid && row.goodsid === goodsid)
  return (
    bought.reduce((sum, order) => sum + portionsOf(order), 0) -
    taken.reduce((sum, { nsize }) => sum + nsize, 0)
  )
}

onOrders(KIND.POMELOS, {
  refunded(order) {
    // An order can go back only as a whole and only out of free portions: with 5 free, an order of
    // 4 passes and one of 6 is refused.
    if (unsent(order.userid, goodsidOf(order)) < portionsOf(order)) refuse('柚子已申请发货')
  },
})

/**
 * For each kind of goods, weight and nsize differ in what they subtract: weight drops when a
 * parcel is sent, nsize as soon as it is requested. With 10 portions of 5 each, 2 sent and 3
 * waiting, weight is 50 - 10 = 40 and nsize is 5.
 */
function totalsOf(userid: number): FarmTotals {
  const bought = purchases({ userid })
  const sent = kept.shipments.filter((row) => row.userid === userid && row.status === SENT)
  const weigh = (rows: readonly Shipment[]) => rows.reduce((sum, { weight }) => sum + weight, 0)
  const goods = pomelos.map(({ goodsid }) => {
    const own = bought.filter((order) => goodsidOf(order) === goodsid)
    const gone = sent.filter((row) => row.goodsid === goodsid)
    return [goodsid, { weight: sumWeight(own) - weigh(gone), nsize: unsent(userid, goodsid) }]
  })
  return {
    weight: sumWeight(bought),
    lweight: weigh(sent),
    ltimes: sent.length,
    goods: Object.fromEntries(goods) as FarmTotals['goods'],
  }
}

// Waiting and packed parcels block the deletion as well, because lweight counts sent ones alone.
beforeAccountDeletion(({ id }) => {
  const { weight, lweight } = totalsOf(id)
  if (weight > lweight) refuse('您购买的柚子尚未全部发货，发货后才能注销账号')
})

/** Reads the content and the address of a parcel. When a parcel is changed, its own portions are available again. */
function contents({ goodsid, nsize, address }: Body, userid: number, before?: StoredShipment) {
  const { goodsid: id, weight } = pomeloOf(number(goodsid))
  const nums = whole(nsize)
  if (nums < 1) refuse('请填写发货数量')
  // With 2 portions free, a parcel of 3 can grow to 5. If the goods are switched, the old portions
  // don't help, since they are of another kind.
  const free = unsent(userid, id) + (before?.goodsid === id ? before.nsize : 0)
  if (nums > free) refuse(NO_MORE)
  return {
    goodsid: id,
    nsize: nums,
    weight: nums * weight,
    attchs: addressOf((address ?? {}) as Body),
  }
}

function addressOf(sent: Body): FarmAddress {
  // The typed fields are ignored in this case, so they may be empty.
  if (number(sent.issend)) return PARTY_BRANCH
  const [name, tel, citykey, city, address] = ['name', 'tel', 'citykey', 'city', 'address'].map(
    (field) => text(sent[field]).trim(),
  ) as [string, string, string, string, string]
  // If provinceName finds nothing for the key, its falsy result takes the place of the key before
  // the rules are checked.
  const own = { name, tel, citykey: provinceName(citykey) && citykey, city, address, issend: 0 }
  return VCheck(own, addressRules) ? own : refuse(VError())
}

/** Returns the user's parcel if it can still be changed. */
function waiting(userid: number, id: unknown): StoredShipment {
  // Someone else's parcel gets the same answer as one that doesn't exist.
  const own = kept.shipments.find((row) => row.id === number(id) && row.userid === userid)
  if (!own) refuse('该订单不存在')
  return own.status === WAITING ? own : refuse('该订单已处理，无法修改')
}

onCorrectedForm({ '/activity/helpFarmers/doship': byId })

area({
  '/activity/helpFarmers/config': ({ user }) => ({
    config: { goods: goodsOnSale(), treeWeight: TREE_WEIGHT, citys, txparty: PARTY_BRANCH },
    mine: totalsOf(user?.id ?? 0),
  }),

  '/activity/helpFarmers/ships': ({ me, body }) => {
    const own = kept.shipments.filter(({ userid }) => userid === me.id)
    return { list: page(own, body) }
  },

  '/activity/helpFarmers/doship': ({ me, body }) => {
    const before = number(body.id) ? waiting(me.id, body.id) : undefined
    // The contents are read before parcel takes an id, so a refused request stores nothing. New
    // rows go to the front to keep the newest first.
    const row = before ?? parcel(me.id, contents(body, me.id))
    if (before) Object.assign(before, contents(body, me.id, before))
    else kept.shipments.unshift(row)
    return { id: row.id }
  },

  '/activity/helpFarmers/doShipEdit': ({ me, body }) => {
    const own = waiting(me.id, body.id)
    // Only DELETED has a meaning here; with another status, the body is read as new contents.
    if (number(body.status) === DELETED) kept.shipments.splice(kept.shipments.indexOf(own), 1)
    else Object.assign(own, contents(body, me.id, own))
  },
})

const states = { [WAITING]: '待处理', [PACKED]: '备货中', [SENT]: '已发货' }
/**
 * The actions offered to staff in each state; a sent parcel has none left.
 */
const nextStep = { [WAITING]: ['备货'], [PACKED]: ['发货'], [SENT]: [] }
const shipmentOf = (id: unknown) =>
  kept.shipments.find((row) => row.id === number(id)) ?? refuse('该订单不存在')

addDesk('pomelos', {
  title: '爱心助农 · 发货',
  rows: () =>
    kept.shipments.map(({ id, goodsid, nsize, status, attchs: { name, city, address } }) => ({
      id,
      text: `${pomeloOf(goodsid).name} ${nsize}份 · ${name} ${city}${address} · ${states[status]}`,
      actions: nextStep[status],
    })),
  actions: {
    备货({ id }) {
      // From here on waiting() refuses the owner's changes.
      shipmentOf(id).status = PACKED
    },
    发货({ id }) {
      const row = shipmentOf(id)
      // The number is built from the id, padded to eight digits: parcel 42 becomes SF1600000042.
      const shipno = `SF16${String(row.id).padStart(8, '0')}`
      const shipname = sendParcel('shunfeng', shipno)
      // Set after sendParcel, so if that throws, the parcel stays as it was and can be sent again.
      Object.assign(row, { status: SENT, shipno, shipname })
      const order = `「${pomeloOf(row.goodsid).name}」`
      const page = '/pages/activity/welfare/orders'
      notifyUsers(NOTICES.shipped.buyer, [row.userid], { order, page, more: shipname })
    },
  },
})
