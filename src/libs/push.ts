import { emit } from '@/platform/events'
import { pushProviders, onPushTap, subscribePush, type PushMessage } from '@/platform/push'
import { ApiError, openWebpage, writeLog } from './core'

/** Callbacks for the steps of connecting to the push service, and for its messages. */
const ACTIONS = {
  getService: (providers: unknown) => writeLog(3, 'push providers', providers),
  cbSubscribe: (subscription: unknown) => writeLog(3, 'push subscribed', subscription),
  cbSuccess: (registration: unknown) => writeLog(3, 'push registered', registration),
  /** The phone displays the message itself. The app only forwards it to its own listeners. */
  cbNotify: (message: PushMessage) => {
    writeLog(3, 'push message', message.title)
    emit('onPushMsg', message)
  },
}

/** Opens the link of a tapped notification, after the app has come to the foreground. */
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

/** Connects to the phone's push service and returns this phone's client id. */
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
