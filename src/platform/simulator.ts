import { shallowRef } from 'vue'
import { setClockAhead } from './clock'
import { systemInfo } from './device'
import type { PlaceName, Point } from './location'
import type { PushMessage } from './push'

/**
 * Stands in for what a browser lacks. It shows what the phone would show, and the person, or a test,
 * chooses the outcome. What the phone offers is set on the operator page of the local service; without
 * one (`VITE_SIMULATOR` empty) the phone offers nothing.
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

/** 完成, 取消 or 失败. */
export type Outcome = 'done' | 'cancelled' | 'failed'

export interface Sheet {
  title: string
  text: string
}

/** The sheet on screen; the shell draws it. */
export const sheet = shallowRef<Sheet & { choose: (outcome: Outcome) => void }>()
let before: Promise<unknown> = Promise.resolve()

/** Shows a sheet and waits for the choice; sheets come one after the other. */
export function simulate(shown: Sheet): Promise<Outcome> {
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

/** The providers that the phone has for something, by name. */
export async function phoneOffers(capability: Capability): Promise<string[]> {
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

/** The payment provider looks up what a charge is for; nothing for one that is worth nothing. */
export async function chargeFor(code: string): Promise<Charge | undefined> {
  const response = await fetch(`${ADDRESS}/charge/${encodeURIComponent(code)}`)
  return response.ok ? (response.json() as Promise<Charge>) : undefined
}

/** The payment provider has the money and tells the service, which alone decides what is paid. */
export async function redeemCharge(code: string): Promise<boolean> {
  const url = `${ADDRESS}/charge/${encodeURIComponent(code)}`
  const response = await fetch(url, { method: 'POST' })
  if (!response.ok) throw new Error(`no confirmation: ${response.status}`)
  const { paid } = (await response.json()) as { paid: boolean }
  return paid
}

/** What the advert provider has for a place in the app. */
export async function advertFor(placement: string) {
  const response = await fetch(`${ADDRESS}/advert/${encodeURIComponent(placement)}`)
  return response.ok ? (response.json() as Promise<{ picture: string; title: string }>) : undefined
}

/** The phone looks up what stands at a point; nothing where it can't. */
export async function addressAt(point: Point): Promise<PlaceName | undefined> {
  if (!(await phoneOffers('address')).length) return undefined
  const response = await fetch(`${ADDRESS}/address?at=${point.longitude},${point.latitude}`)
  return response.ok ? (response.json() as Promise<PlaceName>) : undefined
}

/** The provider of ID cards and faces reads for the phone; `key` comes from the service. */
export async function readIdentity<Fields>(key: string, part: string): Promise<Fields> {
  const url = `${ADDRESS}/identity/${encodeURIComponent(key)}/${part}`
  const response = await fetch(url, { method: 'POST' })
  if (!response.ok) throw new Error(`nothing to read: ${response.status}`)
  return response.json() as Promise<Fields>
}

/** An outside platform tells who is signed in there on this phone, and lets the app prove it. */
export async function outsideAccount<Account>(platform: string): Promise<Account> {
  const url = `${ADDRESS}/oauth/${encodeURIComponent(platform)}?phone=${systemInfo().uuid}`
  return (await fetch(url, { method: 'POST' })).json() as Promise<Account>
}

type Notify = (message: PushMessage, show: typeof simulate) => void

/** Stays connected to the operator page, which sends notifications, and by how much it has moved the clock. */
export function watchPhone(notify: Notify) {
  const events = new EventSource(`${ADDRESS}/events`)
  events.addEventListener('push', ({ data }) => notify(JSON.parse(data) as PushMessage, simulate))
  events.addEventListener('clock', ({ data }) => setClockAhead(Number(data)))
}
