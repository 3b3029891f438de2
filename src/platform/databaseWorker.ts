import sqlite3InitModule, { type Database, type SqlValue } from '@sqlite.org/sqlite-wasm'

/** Worker that runs the SQL engine. The database files are in the browser's private file system. */

type Request = { id: number } & ({ open: string } | { sql: string; values: SqlValue[] })

let database: Database | undefined

async function open(file: string) {
  const sqlite = await sqlite3InitModule()
  const pool = await sqlite.installOpfsSAHPoolVfs({ name: 'zelvo' })
  database = new pool.OpfsSAHPoolDb(`/${file}`)
}

async function answer(request: Request) {
  if ('open' in request) {
    await open(request.open)
    return []
  }
  return database!.exec({
    sql: request.sql,
    bind: request.values.length ? request.values : undefined,
    rowMode: 'object',
    returnValue: 'resultRows',
  })
}

self.onmessage = async ({ data }: MessageEvent<Request>) => {
  try {
    self.postMessage({ id: data.id, rows: await answer(data) })
  } catch (error) {
    self.postMessage({ id: data.id, error: String(error) })
  }
}
