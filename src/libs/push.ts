import { emit } from '@/platform/events'
import { pushProviders, onPushTap, subscribePush, type PushMessage } from '@/platform/push'
import { openWebpage } from './core'

/** Opens the link of a tapped notification, after the app has come to the foreground. */
function openTapped({ payload, title }: PushMessage) {
  const link = payload?.link
  if (link) setTimeout(() => openWebpage(link, title), 1500)
}

/** Connects to the phone's push service and returns this phone's client id. Throws if there is no service. */
export async function initPush(): Promise<string> {
  onPushTap(openTapped)
  const [provider] = await pushProviders()
  if (!provider) throw new Error('no push service')
  // The phone displays the messages itself.
  return subscribePush(provider, (message) => emit('onPushMsg', message))
}
