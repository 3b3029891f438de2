import { addressAt } from './simulator'

/** Coordinates by WGS84. */
export interface Point {
  longitude: number
  latitude: number
}

/** What stands at a place, from the province down to the street; the last ones may be missing. */
export interface PlaceName {
  province?: string
  city?: string
  district?: string
  street?: string
}

const coordinates = () =>
  new Promise<Point>((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(
      ({ coords: { longitude, latitude } }) => resolve({ longitude, latitude }),
      reject,
      { timeout: 10_000 },
    ),
  )

/**
 * Where the phone is, and the address there when the phone can look one up. It fails when the person or
 * the phone gives no location.
 */
export async function locate(): Promise<{ point: Point; place?: PlaceName }> {
  const point = await coordinates()
  return { point, place: await addressAt(point).catch(() => undefined) }
}
