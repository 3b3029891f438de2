import { appVersion } from '@/platform/device'
import { openDatabase, type Database } from '@/platform/database'
import { getStorage, setStorage } from '@/platform/storage'
import { ApiError, sleep, timeStamp, writeLog } from './core'

/**
 * Copies of service replies that change rarely, each under a key with a lifetime. A copy is good only
 * for the version of the app that wrote it.
 */

declare module '@/platform/storage' {
  interface Stored {
    /** The version of the app that has emptied the cache. */
    APPDBINITv2: string
  }
}

const FILE = 'zelvoStarv2.db'
/** The version for which the table was last emptied. */
const EMPTIED = 'APPDBINITv2'
const version = `v${appVersion.name}`

/** Seconds that somebody waits for a copy. */
const READ_TIMEOUT = 3

const isEmptied = () => getStorage(EMPTIED) === version

/** Opens the database, and empties it after an update of the app. */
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

/** The one connection. One that could not be opened, as another window has the file, is tried again. */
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

/** For what may fail quietly: without the cache the app asks the service. */
async function quietly(work: () => Promise<unknown>) {
  try {
    await work()
  } catch (error) {
    writeLog(0, error)
  }
}

export const cache = {
  async get<T>(key: string): Promise<T | null> {
    // Nothing in it is good yet.
    if (!isEmptied()) return null
    const found = run('SELECT ojson, expire, stime, ver FROM st_cached WHERE ckey = ?', [key])
    // The engine is large: where it takes long to come, the service is asked instead.
    const [row] = await Promise.race([found, sleep(READ_TIMEOUT).then(() => [])])
    const time = timeStamp()
    // One from the future was written while the phone's clock was wrong, and would be good for far too long.
    const isFresh = Number(row?.stime) <= time && time < Number(row?.expire)
    if (!row?.ojson || !isFresh || row.ver !== version) return null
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

  remove: (key: string) => quietly(() => run('DELETE FROM st_cached WHERE ckey = ?', [key])),

  clear: () => quietly(() => run('DELETE FROM st_cached')),
}
