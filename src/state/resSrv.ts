import { getStorage } from '@/platform/storage'
import { APIPATH, Storage } from '@/libs/config'
import { ask, succeeded } from '@/libs/core'
import { defineModule } from './defineModule'

export interface ResourceCategory {
  id: number
  name: string
  [field: string]: unknown
}

/** The shop for support placements. */
export const useResSrv = defineModule(
  'resSrv',
  () => ({
    index: [] as ResourceCategory[],
    /** Number of entries in the cart. */
    cart: 0,
  }),
  {
    async loadIndex() {
      const reply = await ask<{ list: ResourceCategory[] }>(APIPATH.resource_index)
      if (succeeded(reply)) this.initSet({ index: reply.list })
    },

    /** Counts the cart that lies in the phone's storage. */
    getCart() {
      this.cart = getStorage<unknown[]>(Storage.onShopping)?.length ?? 0
    },
  },
)
