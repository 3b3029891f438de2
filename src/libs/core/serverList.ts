import { getStorage, setStorage } from '@/platform/storage'
import { SAPP } from '../config'
import { isSafeAddress } from './addresses'
import { writeLog } from './messages'
import { httpRequest } from './request'
import { setServers } from './servers'

declare module '@/platform/storage' {
  interface Stored {
    _SAPI_: string[]
  }
}

const KEY = '_SAPI_'

/** Returns the addresses that may receive tokens and request bodies. */
function usable(list: unknown): string[] {
  if (!Array.isArray(list)) return []
  return list.filter((address) => typeof address === 'string' && isSafeAddress(address))
}

/** Loads the server list: first the stored copy, then the server-list file. */
export async function shadowSAPI() {
  setServers(usable(getStorage(KEY)))
  for (const address of SAPP) {
    try {
      const list = usable(await httpRequest(address, { scramble: true, method: 'GET' }))
      if (!setServers(list)) continue
      setStorage(KEY, list)
      writeLog(3, 'server list', list)
      return
    } catch (error) {
      writeLog(3, error)
    }
  }
}
