import mitt from 'mitt'
import { onScopeDispose } from 'vue'

/**
 * The app-wide events and what each carries. An area adds its own where it defines them:
 * `declare module '@/platform/events' { interface AppEvents { … } }`.
 */
export interface AppEvents {
  /** The update popup looks again whether it has to show. */
  onAppLaunchChk: void
  /** The chat service is connected and the user signed in to it. */
  onNetWorkOpen: void
  /** Somebody has asked to try again after a lost connection. */
  onRetry: void
  /** Something that the page in front offers was refused, by the service or by what the page knows. */
  onRefused: void
  /** Something was changed from a page that has been left before the answer came. */
  onOvertaken: void
  /** Somebody has searched for words: what is open to choose a filter lies over what was found. */
  onSearch: void
  onUserOnline: void
  onUserOffline: void
  /** A push message that arrived while the app runs. */
  onPushMsg: unknown
}

type Events = AppEvents & Record<string | symbol, unknown>

const bus = mitt<Events>()

export function emit<Name extends keyof AppEvents>(
  name: Name,
  ...payload: AppEvents[Name] extends void ? [] : [AppEvents[Name]]
) {
  bus.emit(name, payload[0] as Events[Name])
}

/**
 * Listens until the returned function is called. A handler that fails holds up no other: at a sign-out
 * everybody has to let go of what was the user's.
 */
export function onEvent<Name extends keyof AppEvents>(
  name: Name,
  handler: (payload: AppEvents[Name]) => void,
): () => void {
  const heard = async (payload: Events[Name]) => handler(payload as AppEvents[Name])
  bus.on(name, heard)
  return () => bus.off(name, heard)
}

/** Listens for as long as the calling page or component lives. */
export function useEvent<Name extends keyof AppEvents>(
  name: Name,
  handler: (payload: AppEvents[Name]) => void,
) {
  onScopeDispose(onEvent(name, handler))
}
