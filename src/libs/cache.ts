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
declare module '@/platform/storage' {
  interface Stored {
    /** The version of the app that has emptied the cache. */
    APPDBINITv2: string
  }
}

const EMPTIED = 'APPDBINITv2'
const version = `v${appVersion.name}`

const isEmptied = () => getStorage(EMPTIED) === version

/** Another window of the app has the file, or the phone allows none. */
let failed = false

/** Opens the database, and empties it after an update of the app. */
async function open(): Promise<Database> {
  const database = await openDatabase(FILE).catch((error) => {
    failed = true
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

/** The one connection; who comes while it opens waits for it. */
const connection = () => (opening ??= open())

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
  /** Opens the database. One that could not be opened is tried again here, and nowhere else. */
  init: () => {
    if (failed) opening = undefined
    failed = false
    return quietly(connection)
  },

  async get<T>(key: string): Promise<T | null> {
    // Nothing in it is good yet, so nobody has to wait until the engine is there.
    if (!isEmptied()) return null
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
