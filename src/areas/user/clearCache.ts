import { cache } from '@/libs/cache'
import { removeLeftovers } from '@/libs/leftovers'
import { forgetImages } from '@/libs/pictureCopies'

/** Removes what pages have left on the phone, and the copies of replies and pictures. The user stays signed in. */
export async function clearCache() {
  removeLeftovers()
  await Promise.all([cache.clear(), forgetImages()])
}
