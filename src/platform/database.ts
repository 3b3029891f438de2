import type { SqlValue } from '@sqlite.org/sqlite-wasm'

/** SQL database on the phone. The engine runs in a worker and starts on first use. */

export type Row = Record<string, SqlValue>

interface Answer {
  id: number
  rows?: Row[]
  error?: string
}

export interface Database {
  /** Runs one statement. Pass values as parameters, never as a part of the statement. */
  run(sql: string, values?: SqlValue[]): Promise<Row[]>
}

export async function openDatabase(file: string): Promise<Database> {
  // Throws if there is no private file system, as over plain http. The engine needs it.
  await navigator.storage.getDirectory()
  const worker = new Worker(new URL('./databaseWorker.ts', import.meta.url), { type: 'module' })
  const waiting = new Map<number, (answer: Answer) => void>()
  let lastId = 0

  worker.onmessage = ({ data }: MessageEvent<Answer>) => {
    waiting.get(data.id)?.(data)
    waiting.delete(data.id)
  }
  worker.onerror = ({ message }) => {
    waiting.forEach((answer, id) => answer({ id, error: message || 'database worker stopped' }))
    waiting.clear()
  }

  function send(request: { open: string } | { sql: string; values: SqlValue[] }): Promise<Row[]> {
    return new Promise((resolve, reject) => {
      const id = ++lastId
      waiting.set(id, ({ rows, error }) => (error ? reject(new Error(error)) : resolve(rows ?? [])))
      worker.postMessage({ id, ...request })
    })
  }

  try {
    await send({ open: file })
  } catch (error) {
    worker.terminate()
    throw error
  }
  return { run: (sql, values = []) => send({ sql, values }) }
}
