import { emit } from '@/platform/events'
import { pushProviders, onPushTap, subscribePush, type PushMessage } from '@/platform/push'
import { ApiError, openWebpage, writeLog } from './core'

/** What happens on the way to the push service, and with each message from it. */
const ACTIONS = {
  getService: (providers: unknown) => writeLog(3, 'push providers', providers),
  cbSubscribe: (subscription: unknown) => writeLog(3, 'push subscribed', subscription),
  cbSuccess: (registration: unknown) => writeLog(3, 'push registered', registration),
  /** The phone shows the message itself; the app only passes it on. */
  cbNotify: (message: PushMessage) => {
    writeLog(3, 'push message', message.title)
    emit('onPushMsg', message)
  },
}

/** A tapped notification opens its link when the app has come to the front. */
function openTapped({ payload, title }: PushMessage) {
  const link = payload?.link
  if (link) setTimeout(() => openWebpage(link, title), 1500)
}

async function failing<Result>(what: string, work: Promise<Result>): Promise<Result> {
  try {
    return await work
  } catch (error) {
    writeLog(3, error)
    throw new ApiError(500, `push ${what} failed`)
  }
}

/** Connects to the phone's push service and gives the id under which it reaches this phone. */
export async function initPush(): Promise<string> {
  onPushTap(openTapped)
  const providers = await failing('provider query', pushProviders())
  ACTIONS.getService(providers)
  const [provider] = providers
  if (!provider) throw new ApiError(500, 'push provider query found none')
  const subscription = await failing(
    'subscription',
    subscribePush(provider, ACTIONS.cbNotify, ACTIONS.cbSuccess),
  )
  ACTIONS.cbSubscribe(subscription)
  return subscription.clientId
}
