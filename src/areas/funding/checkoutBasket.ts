import { Storage } from '@/libs/config'
import { addMoney, formatPrice, timesMoney, type Amount } from '@/libs/core'
import { fromHere } from '@/platform/pages'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import type { BasketEntry } from './idolsService'
import { useIdolsSrv } from './idolsSrv'
import { AUCTION, type Project } from './projectRecord'

/** What a project's page hands to its checkout. */

export interface Basket {
  items: BasketEntry[]
  /** The sum, without postage and guarantee. */
  price: Amount
}

declare module '@/platform/storage' {
  interface Stored {
    dzIdolsPay: Basket & { id: number }
  }
}

/** Opens the checkout of a project with what was chosen there. */
export function go2Checkout(page: string, project: Project, basket: Basket) {
  useIdolsSrv().initSet({ detail: project })
  setStorage(Storage.onIdolsPay, { id: project.id, ...basket })
  fromHere().open(page, { s: project.id })
}

export type ProjectBasket = Basket & { project: Project }

/** The project and the basket that a checkout was opened for; nothing when it was opened in another way. */
export function checkoutBasket(id: number): ProjectBasket | undefined {
  const { detail: project } = useIdolsSrv()
  const handed = getStorage(Storage.onIdolsPay)
  if (!id || !handed || handed.id !== id || project?.id !== id) return undefined
  return { items: handed.items, price: handed.price, project }
}

/** What a project wants to know with an order. */
const questionsOf = ({ isremark, remarks }: Project) => JSON.stringify(isremark ? remarks : [])

/**
 * The same basket as its project offers it by now; nothing when the project is over, or has not as
 * much any more. A bid that was refused is made anew, unless only the questions are others.
 */
export function repriced(
  { items, price, project: before }: ProjectBasket,
  project: Project,
): ProjectBasket | undefined {
  if (project.ltime <= 0) return undefined
  if (project.ostype === AUCTION) {
    return questionsOf(before) === questionsOf(project) ? undefined : { items, price, project }
  }
  const found = items.flatMap((item) =>
    project.goods
      .filter(({ id, store }) => id === item.id && item.nums <= store)
      .map(({ name, icon, price }) => ({ ...item, name, icon, price })),
  )
  if (found.length < items.length) return undefined
  const sum = addMoney(...found.map((item) => timesMoney(item.price, item.nums)))
  return { items: found, price: formatPrice(sum), project }
}

export const dropBasket = () => removeStorage(Storage.onIdolsPay)
