import type { Address } from '@/state/userRecord'

/**
 * Joins the parts of a place name, starting with the province. A municipality is both province and city, and appears
 * once.
 */
export const joinPlaces = (...names: (string | undefined)[]): string =>
  names.reduce<string>((place, name = '') => (name.startsWith(place) ? name : place + name), '')

/**
 * Returns a parcel's address, starting with the province, for screens, copied texts and station lists. `provinces` has
 * the names by key. A parcel record contains the province's name instead of a key.
 */
export function placeText(
  { citykey = '', city = '', address = '' }: Partial<Address>,
  provinces: Record<string, string> = {},
): string {
  const province = provinces[citykey] ?? (Number.isNaN(Number(citykey)) ? citykey : '')
  return `${joinPlaces(province, city)} ${address}`
}
