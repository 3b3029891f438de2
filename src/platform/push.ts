import { randomId } from './ids'
import { providersOf, watchPhone } from './simulator'

export interface PushMessage {
  title: string
  text?: string
  payload?: { link?: string }
}

let tapped: (message: PushMessage) => void = () => {}

/** Sets the handler for taps on a notification. */
export function onPushTap(handler: (message: PushMessage) => void) {
  tapped = handler
}

/** Returns the push services of the phone. */
export function pushProviders(): Promise<string[]> {
  return providersOf('push')
}

/** Subscribes to the messages of a push service. Returns the id by which it knows this phone. */
export async function subscribePush(
  _provider: string,
  arrived: (message: PushMessage) => void,
): Promise<string> {
  watchPhone(async (message, show) => {
    arrived(message)
    const outcome = await show({ title: message.title, text: message.text ?? '' })
    if (outcome === 'done') tapped(message)
  })
  return randomId()
}
