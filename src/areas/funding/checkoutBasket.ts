import { Storage } from '@/libs/config'
import type { Amount } from '@/libs/core'
import { openPage } from '@/platform/pages'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import type { BasketEntry } from './idolsService'
import { useIdolsSrv } from './idolsSrv'
import type { Project } from './projectRecord'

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
  openPage(page, { s: project.id })
}

/** The project and the basket that a checkout was opened for; nothing when it was opened in another way. */
export function checkoutBasket(id: number): (Basket & { project: Project }) | undefined {
  const { detail: project } = useIdolsSrv()
  const handed = getStorage(Storage.onIdolsPay)
  if (!id || !handed || handed.id !== id || project?.id !== id) return undefined
  return { items: handed.items, price: handed.price, project }
}

export const dropBasket = () => removeStorage(Storage.onIdolsPay)
