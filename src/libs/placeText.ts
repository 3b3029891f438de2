import type { Address } from '@/state/userRecord'

/** Joins the names of a place, from the province on. A municipality is province and city at once. */
export const joinPlaces = (...names: (string | undefined)[]): string =>
  names.reduce<string>((place, name = '') => (name.startsWith(place) ? name : place + name), '')

/**
 * Where a parcel goes, from the province on, as everybody reads it: on screens, on what is copied from them,
 * and in the lists of stations. `provinces` has their names by key; on a parcel the name stands there itself.
 */
export function placeText(
  { citykey = '', city = '', address = '' }: Partial<Address>,
  provinces: Record<string, string> = {},
): string {
  const province = provinces[citykey] ?? (Number(citykey) ? '' : citykey)
  return `${joinPlaces(province, city)} ${address}`
}
