import { SAPI } from '../config'
import { isSafeAddress } from './addresses'

/** Base addresses of the service. Each request uses a random one. */
let serverList = [SAPI]

/** Address of the host for media files. The configuration provides it. */
let fileHost = ''

/** Replaces the list, unless the new one is empty. Returns whether it has changed. */
export function setServers(list: string[]): boolean {
  const differs = list.length > 0 && JSON.stringify(list) !== JSON.stringify(serverList)
  if (differs) serverList = list
  return differs
}

export function getSAPI(): string {
  return serverList[Math.floor(Math.random() * serverList.length)]!
}

export function setFileAPIURL(url?: string) {
  if (url && isSafeAddress(url)) fileHost = url
}

export const getFileAPIURL = () => fileHost || getSAPI()
