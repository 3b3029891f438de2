import { getStorage, setStorage, takeStorage } from '@/platform/storage'
import { Storage } from './config'

/** Star that one page passes to another. */
export interface ChosenStar {
  id: number
  star: string
}

declare module '@/platform/storage' {
  interface Stored {
    dzSelectStar: ChosenStar
    dzSelectStar2: ChosenStar
    dzLastStar: ChosenStar
  }
}

/** Receiver of the chosen star. */
type Taker = 'form' | 'chatRoom'
const PLACES = { form: Storage.onSelectStar, chatRoom: Storage.onSelectStar2 } as const

/** Passes a star to the form or chat room that is shown next. */
export function giveStar({ id, star }: ChosenStar, taker: Taker = 'form') {
  setStorage(PLACES[taker], { id, star })
  if (taker === 'form') setStorage(Storage.onLastStar, { id, star })
}

/**
 * Returns the star chosen in the star picker (`pages/star/starList`), and removes it from storage so that no other form
 * receives it. The page that opened the picker calls this in `onShow`.
 */
export const takeStar = (taker: Taker = 'form') => takeStorage(PLACES[taker])

/** Returns the star that was last chosen for a form, as the default of a new form. Signing out clears it. */
export const lastStar = () => getStorage(Storage.onLastStar)
