import type { DiscountCard } from './money'

/**
 * What the core helpers use of the app's state. The app hands it over once, at launch; until then a
 * sign-in or sign-out changes the token alone.
 */
export interface CoreStore {
  userSrv: {
    mine: { wallet?: { last_coin?: number | string } }
    loadUser(): Promise<void>
    syncUserStats(): Promise<void>
    midStar(choice?: { idx: number }): void
  }
  skillSrv: { loadServiceDetail(): Promise<void> }
  imSrv: { loadUser(args: { limit: number; offset: number }): Promise<unknown> }
  squareSrv: { setCard: DiscountCard | null }
  configSrv: { ioscheck?: unknown }
}

let store: CoreStore | undefined

export function setStore(state: CoreStore) {
  store = state
}

export const getStore = () => store
