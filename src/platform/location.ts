import { addressAt } from './simulator'

/** WGS84 coordinates. */
export interface Point {
  longitude: number
  latitude: number
}

/** Address of a point, from province to street. The last parts may be missing. */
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
 * Returns the phone's location, with its address if the phone can look it up. Throws if the user or the phone refuses
 * the location.
 */
export async function locate(): Promise<{ point: Point; place?: PlaceName }> {
  const point = await coordinates()
  return { point, place: await addressAt(point).catch(() => undefined) }
}
