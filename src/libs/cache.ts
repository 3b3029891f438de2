import { appVersion } from '@/platform/device'
import { openDatabase, type Database } from '@/platform/database'
import { getStorage, setStorage } from '@/platform/storage'
import { ApiError, timeStamp, writeLog } from './core'

/**
 * Copies of service replies that change rarely, each under a key with a lifetime. A copy is good only
 * for the version of the app that wrote it.
 */

const FILE = 'zelvoStarv2.db'
/** The version for which the table was last emptied. */
const EMPTIED = 'APPDBINITv2'
const version = `v${appVersion.name}`

let opening: Promise<Database> | undefined

/** The one connection; who comes while it opens waits for it. */
function connection(): Promise<Database> {
  opening ??= openDatabase(FILE).catch((error) => {
    opening = undefined
    writeLog(0, error)
    throw new ApiError(403, 'FAILED')
  })
  return opening
}

async function run(sql: string, values: (string | number)[] = []) {
  const database = await connection()
  try {
    return await database.run(sql, values)
  } catch (error) {
    writeLog(0, error)
    const what = sql.startsWith('SELECT') ? 'select' : 'execute'
    throw new ApiError(500, `${sql} ${what} failed.`)
  }
}

/** For what may fail quietly: without the cache the app asks the service. */
async function quietly(work: () => Promise<unknown>) {
  try {
    await work()
  } catch (error) {
    writeLog(0, error)
  }
}

export const cache = {
  /** Opens the database, and empties it after an update of the app. */
  init: () =>
    quietly(async () => {
      await run(`CREATE TABLE IF NOT EXISTS st_cached (
        ckey TEXT NOT NULL PRIMARY KEY,
        ver TEXT NOT NULL,
        ojson TEXT NOT NULL,
        expire UNSIGNED BIG INT NOT NULL,
        stime UNSIGNED BIG INT NOT NULL
      )`)
      if (getStorage(EMPTIED) === version) return
      await run('DELETE FROM st_cached')
      setStorage(EMPTIED, version)
    }),

  async get<T>(key: string): Promise<T | null> {
    const [row] = await run('SELECT ojson, expire, ver FROM st_cached WHERE ckey = ?', [key])
    if (!row?.ojson || timeStamp() >= Number(row.expire) || row.ver !== version) return null
    try {
      return JSON.parse(String(row.ojson)) as T
    } catch (error) {
      writeLog(0, error)
      return null
    }
  },

  /** Keeps an object for so many seconds. */
  set: (key: string, value: object, lifetime: number) =>
    quietly(() => {
      const time = timeStamp()
      return run(
        'INSERT OR REPLACE INTO st_cached (ckey, ver, ojson, expire, stime) VALUES (?, ?, ?, ?, ?)',
        [key, version, JSON.stringify(value), time + lifetime, time],
      )
    }),

  clear: () => quietly(() => run('DELETE FROM st_cached')),
}
