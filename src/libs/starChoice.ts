import { getStorage, setStorage, takeStorage } from '@/platform/storage'
import { Storage } from './config'

/** A star as one page hands it to another. */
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

/** For whom a star is chosen. */
type Taker = 'form' | 'chatRoom'
const PLACES = { form: Storage.onSelectStar, chatRoom: Storage.onSelectStar2 } as const

/** Hands a star to the form or the chat room that shows next. */
export function giveStar({ id, star }: ChosenStar, taker: Taker = 'form') {
  setStorage(PLACES[taker], { id, star })
  if (taker === 'form') setStorage(Storage.onLastStar, { id, star })
}

/**
 * The star that was chosen in the star picker, `pages/star/starList`. A page that opens it asks for the
 * choice in `onShow`, and gets it once, so that no other form finds it.
 */
export const takeStar = (taker: Taker = 'form') => takeStorage(PLACES[taker])

/** The star that a form was given last, until the user signs out: a new form can begin with it. */
export const lastStar = () => getStorage(Storage.onLastStar)
