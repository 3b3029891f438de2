/*
 * Lists pets, shows their sponsors and builds orders for food or for an adoption deposit. Whether
 * a pet has a home is not stored: `toRow` derives it from the orders that `ordersFor` finds, so a
 * refunded deposit opens the pet again by itself. `requireOpen` guards that rule twice, when an
 * order is built and again when it is paid. Selected food is priced by `chosenFood` from the
 * service's own list.
 */
import {
  ADOPT,
  ADOPTED,
  SPONSOR,
  type Pet,
  type PetDonation,
  type PetRow,
} from '@/areas/campaign/petRecord'
import { isStillPaid, KIND, type OrderLine } from '@/areas/order/orderRecord'
import { timesMoney } from '@/libs/core/money'
import { area, number, page, refuse, text, type Body } from '../../core/area'
import { art, publicProfile, idOf, records } from '../../core/db'
import { addDesk } from '../../core/operator'
import { buildOrder, onOrders, ordersOfKind, type Order } from '../order/orders'
import { paidBefore } from '../order/pastOrders'
import { starOf } from '../star/stars'
import { isFood, RESCUERS } from './foodOrders'
import { whole } from './pomelos'
import { foods, samplePets, type StoredPet } from './samplePets'

/**
 * Pets that need a home. Sponsors buy food for a pet. An adopter pays a deposit, and from then on the pet accepts no
 * other payments, unless staff refund the deposit.
 */

/** Returns the content of an order for a pet. `refid` is the id of the pet. */
const petOrder = (pet: StoredPet, ostype: number, starid: number, items: OrderLine[]) => ({
  optype: KIND.PETS,
  refid: pet.id,
  starid,
  items,
  note: { ostype },
  title: `${ostype === ADOPT ? '领养' : '助养'} · ${pet.name}`,
})

/**
 * The deposit is an ordinary order line with the pet as its item, priced at the pet's `lprice`.
 */
const deposit = ({ id, avatar, lprice }: StoredPet): OrderLine[] => [
  { itemid: id, name: '领养押金', ads: avatar, nums: 1, amount: lprice },
]

/**
 * The samples must include a pet of this name; without it, `deposit` would throw while the records
 * are set up.
 */
const kept = records(() => {
  const pets = samplePets()
  const cloud = pets.find(({ name }) => name === '云朵')!
  paidBefore(idOf('北北'), petOrder(cloud, ADOPT, 1, deposit(cloud)), 72)
  return { pets }
})

/**
 * The id may come straight from a request, so it is converted first, and an id that matches no pet
 * is refused.
 */
const petOf = (id: unknown) =>
  kept.pets.find((pet) => pet.id === number(id)) ?? refuse('该宠物不存在')

const isAdoption = ({ note }: Order) => note?.ostype === ADOPT
/**
 * Food orders share the kind, so they are removed before the pet is compared. The note from
 * `petOrder` has no weight, which is how these orders pass the `isFood` test.
 */
const ordersFor = (petid: number) =>
  ordersOfKind(KIND.PETS).filter((order) => !isFood(order) && order.refid === petid)

onOrders(KIND.PETS, {
  about: (order) => !isFood(order),
  // Several unpaid orders can exist for one pet. Checking again at payment lets the first deposit
  // win and turns the others away.
  requirePayable: ({ refid }) => requireOpen(petOf(refid)),
})

/** Refuses payments for a pet that has been adopted. */
function requireOpen(pet: StoredPet) {
  if (toRow(pet).status) refuse(ADOPTED)
}

function toRow({ id, name, age, sex, avatar, remark }: StoredPet): PetRow {
  // Sponsoring leaves the status at 0, however much was given. A paid adoption sets it to 1.
  const hasHome = ordersFor(id).some((order) => isAdoption(order) && isStillPaid(order))
  return { id, name, age, sex, avatar, remark, status: hasHome ? 1 : 0 }
}

function toPet(pet: StoredPet, origin: string): Pet {
  // The wide picture is derived from the avatar's address by swapping the size in it. An avatar
  // without `400x400` in its address would be used unchanged.
  const { id, name, species, desc, lprice, foodid, avatar, remark } = pet
  return {
    ...toRow(pet),
    species,
    desc,
    lprice,
    foodid,
    foods: foods[foodid]!,
    ischeck: 1,
    ads: avatar.replace('400x400', '750x500'),
    thumbs: [art('house-with-garden', '750x500')],
    orgs: { icon: RESCUERS.icon, name: RESCUERS.title, desc: '收容、绝育、找到新的家' },
    siteid: RESCUERS.id,
    sharetitle: `${name}在等一个家`,
    sharetext: remark,
    sharelink: `${origin}/#/pages/activity/petdesc?id=${id}`,
  }
}

/** Returns the selected food at the service's prices. The request names it by its position. */
function chosenFood({ foodid }: StoredPet, items: unknown): OrderLine[] {
  // Each pet's `foodid` must be a key of `foods`, or this line throws.
  const { icon, items: offered } = foods[foodid]!
  // A request without items becomes an empty selection, which `build` then refuses.
  const counts = (items ?? {}) as Record<number, Body | undefined>
  return offered
    .map(({ name, price }, index) => {
      // `whole` turns a missing or fractional count into 0, and the filter below drops 0 and
      // negative counts. Positions start at 0 but item ids at 1, and ids are set before the
      // filter: choosing just the second food still gives item 2.
      const nums = whole(counts[index]?.nums)
      return { itemid: index + 1, name, ads: icon, nums, amount: timesMoney(price, nums) }
    })
    .filter(({ nums }) => nums > 0)
}

area({
  '/activity/gongyi/pets/dolist': ({ body, origin }) => ({
    list: page(kept.pets, body).map(toRow),
    share: {
      title: '宠物免费领养',
      link: `${origin}/#/pages/activity/petsite`,
      text: '它们在等一个家，也在等你。',
    },
  }),

  '/activity/gongyi/pets/detail': ({ body, origin }) => ({ pet: toPet(petOf(body.id), origin) }),

  '/activity/gongyi/pets/donation': ({ body }): { list: PetDonation[] } => {
    // Deposits are left out, so the list shows gifts of food and not the adopter.
    const gifts = ordersFor(number(body.petid)).filter(
      (row) => !isAdoption(row) && isStillPaid(row),
    )
    // The page is cut first, so profiles are looked up for the visible rows alone.
    return {
      list: page(gifts, body).map(({ userid, amount }) => {
        const { nick, avatar } = publicProfile(userid)
        return { userid, user: { nick, avatar }, amount }
      }),
    }
  },

  '/activity/gongyi/pets/build': (call) => {
    const { body } = call
    const pet = petOf(body.petid)
    // This comes first so that an adopted pet is reported before any missing field of the form.
    requireOpen(pet)
    if (!number(body.starid)) refuse('请选择明星')
    const starid = starOf(body.starid).id
    // An adoption ignores any selected food and charges the deposit. It needs contact data because
    // the desk below shows the order's remark to the staff who get in touch.
    if (number(body.ostype) === ADOPT) {
      if (!text(body.remark).trim()) refuse('请留下您的联系方式哟!')
      return buildOrder(call, petOrder(pet, ADOPT, starid, deposit(pet)))
    }
    // Any other `ostype` is treated as sponsoring, and the order is marked SPONSOR whatever number
    // was sent.
    const items = chosenFood(pet, body.items)
    if (!items.length) refuse('请添加物品')
    return buildOrder(call, petOrder(pet, SPONSOR, starid, items))
  },
})

/** The rescue station contacts the adopters. */
addDesk('pets', {
  title: '宠物领养',
  // Pets without a paid adoption add no rows. Empty parts are removed before joining, so a missing
  // remark leaves no loose separator.
  rows: () =>
    kept.pets.flatMap(({ id, name }) =>
      ordersFor(id)
        .filter((order) => isAdoption(order) && isStillPaid(order))
        .map((order) => ({
          id: order.id,
          text: [name, publicProfile(order.userid).nick, order.remark].filter(Boolean).join(' · '),
          actions: [],
        })),
    ),
  actions: {},
})
