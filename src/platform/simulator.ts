import { shallowRef } from 'vue'
import { setClockAhead } from './clock'
import { systemInfo } from './device'
import type { PlaceName, Point } from './location'
import type { PushMessage } from './push'

/**
 * Simulates phone features that a browser lacks. A sheet describes what the phone would do, and the user or a test
 * chooses the outcome. The operator page of the local service sets which features exist. If `VITE_SIMULATOR` is empty,
 * there are none.
 */
const ADDRESS: string = import.meta.env.VITE_SIMULATOR

export type Capability =
  | 'push'
  | 'payment'
  | 'oauth'
  | 'ocr'
  | 'face'
  | 'share'
  | 'advert'
  | 'installer'
  | 'apps'
  | 'address'

/** Result of the buttons 完成, 取消 and 失败. */
export type Outcome = 'done' | 'cancelled' | 'failed'

export interface Sheet {
  title: string
  text: string
}

/** Open sheet. The app's frame renders it. */
export const sheet = shallowRef<Sheet & { choose: (outcome: Outcome) => void }>()
let before: Promise<unknown> = Promise.resolve()

/**
 * Shows a sheet and returns the user's choice. Further sheets wait until it is closed. Throws if there is no simulator.
 */
export async function simulate(shown: Sheet): Promise<Outcome> {
  if (!ADDRESS) throw new Error('no simulator')
  const chosen = before.then(
    () =>
      new Promise<Outcome>((resolve) => {
        sheet.value = {
          ...shown,
          choose(outcome) {
            sheet.value = undefined
            resolve(outcome)
          },
        }
      }),
  )
  before = chosen
  return chosen
}

/** Returns the names of the phone's providers for a feature. */
export async function providersOf(capability: Capability): Promise<string[]> {
  if (!ADDRESS) return []
  const phone = (await (await fetch(ADDRESS)).json()) as {
    offers: Partial<Record<Capability, string[]>>
  }
  return phone.offers[capability] ?? []
}

interface Charge {
  title: string
  amount: number
}

/** Looks up a charge for the payment provider. Returns nothing if the charge is not valid. */
export async function chargeFor(code: string): Promise<Charge | undefined> {
  const response = await fetch(`${ADDRESS}/charge/${encodeURIComponent(code)}`)
  return response.ok ? (response.json() as Promise<Charge>) : undefined
}

/**
 * Confirms to the service that the payment provider has received the money. Returns whether the service counts the
 * charge as paid.
 */
export async function redeemCharge(code: string): Promise<boolean> {
  const url = `${ADDRESS}/charge/${encodeURIComponent(code)}`
  const response = await fetch(url, { method: 'POST' })
  if (!response.ok) throw new Error(`no confirmation: ${response.status}`)
  const { paid } = (await response.json()) as { paid: boolean }
  return paid
}

/** Returns the ad provider's advert for a placement, if there is one. */
export async function advertFor(placement: string) {
  const response = await fetch(`${ADDRESS}/advert/${encodeURIComponent(placement)}`)
  return response.ok ? (response.json() as Promise<{ picture: string; title: string }>) : undefined
}

/** Returns the address of a point, if the phone can look it up. */
export async function addressAt(point: Point): Promise<PlaceName | undefined> {
  if (!(await providersOf('address')).length) return undefined
  const response = await fetch(`${ADDRESS}/address?at=${point.longitude},${point.latitude}`)
  return response.ok ? (response.json() as Promise<PlaceName>) : undefined
}

/**
 * Returns the data that the verification provider reads from an ID card or a face. The `key` comes from the service.
 */
export async function readIdentity<Fields>(key: string, part: string): Promise<Fields> {
  const url = `${ADDRESS}/identity/${encodeURIComponent(key)}/${part}`
  const response = await fetch(url, { method: 'POST' })
  if (!response.ok) throw new Error(`nothing to read: ${response.status}`)
  return response.json() as Promise<Fields>
}

/** Returns the account that is signed in to an external platform on this phone, with a proof for the service. */
export async function outsideAccount<Account>(platform: string): Promise<Account> {
  const url = `${ADDRESS}/oauth/${encodeURIComponent(platform)}?phone=${systemInfo().uuid}`
  return (await fetch(url, { method: 'POST' })).json() as Promise<Account>
}

type Notify = (message: PushMessage, show: typeof simulate) => void

/** Stays connected to the operator page, which sends push messages and changes of the clock. */
export function watchPhone(notify: Notify) {
  const events = new EventSource(`${ADDRESS}/events`)
  events.addEventListener('push', ({ data }) => notify(JSON.parse(data) as PushMessage, simulate))
  events.addEventListener('clock', ({ data }) => setClockAhead(Number(data)))
}
