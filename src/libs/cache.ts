import { appVersion } from '@/platform/device'
import { openDatabase, type Database } from '@/platform/database'
import { getStorage, setStorage } from '@/platform/storage'
import { ApiError, sleep, timeStamp, writeLog } from './core'

/**
 * Cached responses that rarely change. Each has a key and a lifetime, and is valid only for the app version that wrote
 * it.
 */

declare module '@/platform/storage' {
  interface Stored {
    /** Version of the app that last emptied the cache. */
    APPDBINITv2: string
  }
}

const FILE = 'zelvoStarv2.db'
const EMPTIED = 'APPDBINITv2'
const version = `v${appVersion.name}`

/** Seconds to wait for a cached response. */
const READ_TIMEOUT = 3

const isEmptied = () => getStorage(EMPTIED) === version

/** Opens the database. After an app update it also deletes all rows. */
async function open(): Promise<Database> {
  const database = await openDatabase(FILE).catch((error) => {
    writeLog(0, error)
    throw new ApiError(403, 'FAILED')
  })
  await database.run(`CREATE TABLE IF NOT EXISTS st_cached (
    ckey TEXT NOT NULL PRIMARY KEY,
    ver TEXT NOT NULL,
    ojson TEXT NOT NULL,
    expire UNSIGNED BIG INT NOT NULL,
    stime UNSIGNED BIG INT NOT NULL
  )`)
  if (!isEmptied()) {
    await database.run('DELETE FROM st_cached')
    setStorage(EMPTIED, version)
  }
  return database
}

let opening: Promise<Database> | undefined

/** Returns the shared connection. Opening fails while another window uses the file, so the next call tries again. */
const connection = () =>
  (opening ??= open().catch((error) => {
    opening = undefined
    throw error
  }))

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

/** Runs cache work that may fail without a message: the app can always request the data from the service. */
async function quietly(work: () => Promise<unknown>) {
  try {
    await work()
  } catch (error) {
    writeLog(0, error)
  }
}

export const cache = {
  async get<T>(key: string): Promise<T | null> {
    // The cache may still contain rows of an older version.
    if (!isEmptied()) return null
    const found = run('SELECT ojson, expire, stime, ver FROM st_cached WHERE ckey = ?', [key])
    // The database engine is large. If it takes too long to load, the service is faster.
    const [row] = await Promise.race([found, sleep(READ_TIMEOUT).then(() => [])])
    const time = timeStamp()
    // A row from the future was written while the phone's clock was wrong. It would stay valid for far too long.
    const isFresh = Number(row?.stime) <= time && time < Number(row?.expire)
    if (!row?.ojson || !isFresh || row.ver !== version) return null
    try {
      return JSON.parse(String(row.ojson)) as T
    } catch (error) {
      writeLog(0, error)
      return null
    }
  },

  /** Stores an object. The lifetime is in seconds. */
  set: (key: string, value: object, lifetime: number) =>
    quietly(() => {
      const time = timeStamp()
      return run(
        'INSERT OR REPLACE INTO st_cached (ckey, ver, ojson, expire, stime) VALUES (?, ?, ?, ?, ?)',
        [key, version, JSON.stringify(value), time + lifetime, time],
      )
    }),

  remove: (key: string) => quietly(() => run('DELETE FROM st_cached WHERE ckey = ?', [key])),

  clear: () => quietly(() => run('DELETE FROM st_cached')),
}
