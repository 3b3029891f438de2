import { SAPI } from '../config'
import { isSafeAddress } from './addresses'

/** Base addresses of the service. Each request draws one. */
let serverList = [SAPI]

/** Address of the host for media files, once the configuration has named it. */
let fileHost = ''

/** Takes another list, unless it is empty, and tells whether it differs from the one before. */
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
