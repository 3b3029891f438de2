import { appVersion } from '@/platform/device'
import { openDatabase, type Database } from '@/platform/database'
import { getStorage, setStorage } from '@/platform/storage'
import { SAPI } from './config'
import { ApiError, sleep, timeStamp, writeLog } from './core'

/**
 * Cached responses that rarely change. Each has a key and a lifetime, and is valid only for the app version that wrote
 * it. They are in a database, which takes up to a second to open. So they are also in the storage, and the database is
 * read only if the storage had no room for them.
 */

interface Entry {
  ver: string
  ojson: string
  expire: number
  stime: number
}

/** Copy of a row in the storage, with the address of the service that sent the response. */
interface Copy extends Entry {
  sapi: string
}

declare module '@/platform/storage' {
  interface Stored {
    /** Version of the app that last emptied the cache. */
    APPDBINITv2: string
    /** Copies of all rows by key. */
    _CACHED_: Record<string, Copy | undefined>
  }
}

const FILE = 'zelvoStarv2.db'
const EMPTIED = 'APPDBINITv2'
const COPIES = '_CACHED_'
const version = `v${appVersion.name}`

/** Seconds to wait for the database, which a slow phone opens within one. After that, the caller asks the service. */
const READ_TIMEOUT = 2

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

const setCopy = (key: string, copy?: Copy) =>
  setStorage(COPIES, { ...getStorage(COPIES), [key]: copy })

/** Returns the object of a row if the row is still valid. */
function objectOf<T>(row?: Partial<Record<keyof Entry, unknown>>): T | null {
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
}

export const cache = {
  async get<T>(key: string): Promise<T | null> {
    const copies = getStorage(COPIES)
    if (copies) return copies[key]?.sapi === SAPI ? objectOf<T>(copies[key]) : null
    // This version has not stored anything yet.
    if (!isEmptied()) return null
    const found = run('SELECT ojson, expire, stime, ver FROM st_cached WHERE ckey = ?', [key])
    const [row] = await Promise.race([found, sleep(READ_TIMEOUT).then(() => [])])
    return objectOf<T>(row)
  },

  /** Stores an object. The lifetime is in seconds. */
  set(key: string, value: object, lifetime: number) {
    const stime = timeStamp()
    const [ojson, expire] = [JSON.stringify(value), stime + lifetime]
    setCopy(key, { ver: version, ojson, expire, stime, sapi: SAPI })
    return quietly(() =>
      run(
        'INSERT OR REPLACE INTO st_cached (ckey, ver, ojson, expire, stime) VALUES (?, ?, ?, ?, ?)',
        [key, version, ojson, expire, stime],
      ),
    )
  },

  remove(key: string) {
    setCopy(key)
    return quietly(() => run('DELETE FROM st_cached WHERE ckey = ?', [key]))
  },

  clear() {
    setStorage(COPIES, {})
    return quietly(() => run('DELETE FROM st_cached'))
  },
}
