/*
 * Keeps the delivery addresses of all users in one list and serves the requests to list, save and
 * delete them. Requests reach a row through a lookup limited to the user's own addresses, so a
 * foreign id is refused just like an unknown one. Checkout and orders use the exported helpers,
 * which pick an address and turn it into the stored or the printed form.
 */
import type { Address } from '@/state/userRecord'
import { area, number, page, refuse, text, type Body, type Call } from '../../core/area'
import { provinceName } from '../../core/config'
import { idOf, nextId, onAccountDeletion, records, type UserRecord } from '../../core/db'
import { onCorrectedForm } from '../../core/once'

/** Address books of the users. */

interface OwnedAddress extends Address {
  userid: number
}

const [FAN, FRIEND] = [idOf('小满'), idOf('一只栗子')]

/**
 * Takes a new id on each call, so call it only for rows that will be added.
 */
const address = (userid: number, fields: Omit<Address, 'id'>): OwnedAddress => ({
  id: nextId('address', 401),
  userid,
  ...fields,
})

const kept = records(() => ({
  addresses: [
    address(FAN, {
      name: '陈小满',
      tel: '13800000001',
      citykey: '2',
      city: '浦东新区',
      address: '锦绣路 1001 弄 8 号 602 室',
      isdefault: 1,
    }),
    address(FAN, {
      name: '小满(公司)',
      tel: '13800000001',
      citykey: '11',
      city: '杭州市余杭区',
      address: '文一西路 969 号 3 号楼前台',
      isdefault: 0,
    }),
    address(FRIEND, {
      name: '栗子',
      tel: '13800000002',
      citykey: '30',
      city: '拉萨市城关区',
      address: '北京中路 36 号 2 单元 301',
      isdefault: 1,
    }),
  ],
}))

onAccountDeletion(({ id }) => {
  kept.addresses = kept.addresses.filter(({ userid }) => userid !== id)
})

/** The default address comes first, because a checkout loads only the first page. */
const addressesOf = ({ id }: UserRecord) =>
  kept.addresses
    .filter(({ userid }) => userid === id)
    .sort((one, other) => other.isdefault - one.isdefault)

/** Finds an address in the user's own address book. */
const ownAddress = (me: UserRecord, id: unknown) =>
  addressesOf(me).find((row) => row.id === number(id)) ?? refuse('收货地址不存在')

/** Returns the address that the user has chosen for a parcel. */
export const chosenAddress = ({ me, body }: Pick<Call, 'me' | 'body'>) =>
  ownAddress(me, (body.address as Body | undefined)?.id)

/** An address in the format that orders store. */
export const addressText = ({ isdefault: _, ...address }: Address) => JSON.stringify(address)

/** An address as printed on a parcel, with the name of the province. */
export const labelOf = ({ id, name, tel, citykey, city, address }: Address) => ({
  id,
  name,
  tel,
  city,
  address,
  citykey: provinceName(citykey),
})

/** Delivery address in the sample orders. Only the first sample user has an address book. */
export const sampleAddress = (userid: number, id = 401): Address =>
  kept.addresses.find((row) => row.userid === userid && row.id === id) ?? {
    id: userid === FRIEND ? 391 : 392,
    name: userid === FRIEND ? '李可' : '林夏应援站',
    tel: userid === FRIEND ? '13800000002' : '13800000003',
    citykey: '10',
    city: '南京市鼓楼区',
    address: userid === FRIEND ? '汉口路 22 号 5 栋 301 室' : '中山北路 105 号',
    isdefault: 0,
  }

/**
 * Compares by identity, so the chosen row must be the kept object and not a copy. Clearing the
 * user's other rows in the same pass leaves exactly one default.
 */
function setDefault(me: UserRecord, chosen: OwnedAddress) {
  for (const row of addressesOf(me)) row.isdefault = row === chosen ? 1 : 0
}

function addressFields(body: Body): Omit<Address, 'id' | 'isdefault'> {
  const [name, tel, citykey, city, address] = ['name', 'tel', 'citykey', 'city', 'address'].map(
    (field) => text(body[field]).trim(),
  )
  if (!name || !citykey || !city || !address) refuse('请填写完整的收货地址')
  // Also catches an empty number, which the check above leaves out. Accepts 7 to 15 digits after
  // an optional plus sign, so spaces or hyphens inside the number are refused.
  if (!/^\+?\d{7,15}$/.test(tel!)) refuse('填写的收货人手机号码格式错误')
  return { name, tel: tel!, citykey, city, address }
}

// Passes on the id of the saved address. With an id, submit changes that row instead of adding a
// second one.
onCorrectedForm({
  '/user/address/submit': ({ data }) => ({ fields: { id: (data as Address).id } }),
})

area({
  '/user/address/lists': ({ me, body }) => ({ list: page(addressesOf(me), body) }),

  '/user/address/submit': ({ me, body }) => {
    // Runs first, so that a refused form neither takes an id nor changes a row.
    const fields = addressFields(body)
    // An id of 0 means a new address. Any other id must be in the user's own book.
    const before = number(body.id) ? ownAddress(me, body.id) : undefined
    const row = before ?? address(me.id, { ...fields, isdefault: 0 })
    // The checked fields contain no id, owner or default mark, so an edit keeps all three.
    if (before) Object.assign(before, fields)
    else kept.addresses.push(row)
    // Must follow the push, because setDefault only reaches rows that are already in the list.
    if (body.isdefault) setDefault(me, row)
    return { data: row }
  },

  '/user/address/setDefault': ({ me, body }) => setDefault(me, ownAddress(me, body.id)),

  '/user/address/delete': ({ me, body }) => {
    // Refuses an unknown id before the list is touched. The filter below then drops this very
    // object.
    const gone = ownAddress(me, body.id)
    kept.addresses = kept.addresses.filter((row) => row !== gone)
  },
})
