import { getStorage, setStorage } from '@/platform/storage'
import { SAPI, SAPP } from '../config'
import { isSafeAddress } from './addresses'
import { writeLog } from './messages'
import { httpRequest } from './request'

declare module '@/platform/storage' {
  interface Stored {
    _SAPI_: string[]
  }
}

const KEY = '_SAPI_'

/** Base addresses of the service. Each request draws one. */
let serverList = [SAPI]

/** Address of the host for media files, once the configuration has named it. */
let fileHost = ''

export function getSAPI(): string {
  return serverList[Math.floor(Math.random() * serverList.length)]!
}

export function setFileAPIURL(url?: string) {
  if (url && isSafeAddress(url)) fileHost = url
}

export const getFileAPIURL = () => fileHost || getSAPI()

/** The entries of a list that may carry tokens and bodies. */
function usable(list: unknown): string[] {
  if (!Array.isArray(list)) return []
  return list.filter((address) => typeof address === 'string' && isSafeAddress(address))
}

/** Refreshes the server list: first from the stored copy, then from the server-list file. */
export async function shadowSAPI() {
  const stored = usable(getStorage(KEY))
  if (stored.length) serverList = stored
  for (const address of SAPP) {
    try {
      const list = usable(await httpRequest(address, undefined, true, 'GET'))
      if (!list.length || JSON.stringify(list) === JSON.stringify(serverList)) continue
      serverList = list
      setStorage(KEY, list)
      writeLog(3, 'server list', list)
      return
    } catch (error) {
      writeLog(3, error)
    }
  }
}
