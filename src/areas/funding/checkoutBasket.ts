import { Storage } from '@/libs/config'
import { addMoney, formatPrice, timesMoney, type Amount } from '@/libs/core'
import { currentPageNavigation } from '@/platform/pages'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import type { BasketEntry } from './idolsService'
import { useIdolsSrv } from './idolsSrv'
import { AUCTION, type Project } from './projectRecord'

/** The data that a project's page passes to its checkout. */

export interface Basket {
  items: BasketEntry[]
  /** The total without postage and guarantee. */
  price: Amount
}

declare module '@/platform/storage' {
  interface Stored {
    dzIdolsPay: Basket & { id: number }
  }
}

/** Opens the checkout of a project with the chosen goods. */
export function go2Checkout(page: string, project: Project, basket: Basket) {
  useIdolsSrv().initSet({ detail: project })
  setStorage(Storage.onIdolsPay, { id: project.id, ...basket })
  currentPageNavigation().open(page, { s: project.id })
}

export type ProjectBasket = Basket & { project: Project }

/** Returns the project and the basket of a checkout. Undefined if the page was not opened from the project. */
export function checkoutBasket(id: number): ProjectBasket | undefined {
  const { detail: project } = useIdolsSrv()
  const handed = getStorage(Storage.onIdolsPay)
  if (!id || !handed || handed.id !== id || project?.id !== id) return undefined
  return { items: handed.items, price: handed.price, project }
}

/** The questions that supporters answer with their order. */
const questionsOf = ({ isremark, remarks }: Project) => JSON.stringify(isremark ? remarks : [])

/**
 * Returns the basket with the project's current goods and prices. Undefined if the project has ended or no longer has
 * enough pieces. After a refused bid the user must bid again, unless only the project's questions have changed.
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
