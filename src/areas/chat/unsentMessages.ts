import { getStorage, setStorage } from '@/platform/storage'
import type { ImMessage } from './imClient'

declare module '@/platform/storage' {
  interface Stored {
    /** Messages that the chat server has not acknowledged, the oldest first. They stay until their author is back. */
    _UNSENT_: ImMessage[]
  }
}

/**
 * Copies of the messages that wait for the network, because the phone may discard the app before they are sent. All
 * windows of the app share them, so each change affects only one message.
 */
export const unsentMessages = () => getStorage('_UNSENT_') ?? []

export const storeUnsent = (message: ImMessage) =>
  setStorage('_UNSENT_', [...unsentMessages(), message])

export function removeUnsent({ seqno }: ImMessage) {
  const others = unsentMessages().filter((message) => message.seqno !== seqno)
  setStorage('_UNSENT_', others.length ? others : undefined)
}
