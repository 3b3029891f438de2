import mitt from 'mitt'
import { onScopeDispose } from 'vue'

/**
 * App-wide events with their payloads. An area adds its own where it defines them:
 *
 *     declare module '@/platform/events' { interface AppEvents { … } }
 */
export interface AppEvents {
  /** The update popup should check again whether it has to open. */
  onAppLaunchChk: void
  /** The chat service is connected, and the user is signed in to it. */
  onNetWorkOpen: void
  /** The user wants to retry after a connection failure. */
  onRetry: void
  /** An action on the current page was refused, by the service or by the app's own checks. */
  onRefused: void
  /** A write succeeded after the user had left its page. The current page may be stale. */
  onOvertaken: void
  /** An order has been paid. The current page reloads. */
  onOrderPaid: void
  /** The user has searched. Open filter menus have to close, because they cover the results. */
  onSearch: void
  onUserOnline: void
  onUserOffline: void
  /** A push message arrived while the app was running. */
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
 * Listens until the returned function is called. An error in one handler doesn't stop the others: after a sign-out,
 * every module has to clear the user's data.
 */
export function onEvent<Name extends keyof AppEvents>(
  name: Name,
  handler: (payload: AppEvents[Name]) => void,
): () => void {
  const heard = async (payload: Events[Name]) => handler(payload as AppEvents[Name])
  bus.on(name, heard)
  return () => bus.off(name, heard)
}

/** Listens until the calling page or component is unmounted. */
export function useEvent<Name extends keyof AppEvents>(
  name: Name,
  handler: (payload: AppEvents[Name]) => void,
) {
  onScopeDispose(onEvent(name, handler))
}
