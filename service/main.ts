import { serve, type ServerType } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import { upgrade } from './areas/chat/chatServer'
import { clockAhead } from './core/clock'
import { service } from './core/server'

/** Serves the built app and the service on one address. */
const app = new Hono()
  // A file that is not there may come: only those that are stay as they are.
  .use('/assets/*', async ({ header, res }, next) => {
    await next()
    if (res.ok) header('Cache-Control', 'max-age=31536000, immutable')
  })
  // What the first page reckons from the time must not wait for the phone to hear of the operator's clock.
  .use('/', async ({ header }, next) => {
    header('Server-Timing', `clock;dur=${clockAhead()}`)
    await next()
  })
  .get('*', serveStatic({ root: 'dist', precompressed: true }))
  .route('/', service)

const FIRST_PORT = 8080

function listen(port: number, hostname: string): Promise<ServerType> {
  return new Promise((resolve, reject) => {
    const server = serve({ fetch: app.fetch, port, hostname }, () => resolve(server))
    server.on('upgrade', upgrade).on('error', reject)
  })
}

/** Starts at the port given, else at the first free one from 8080 on, and gives the port. */
export async function start(wanted?: string, host = '127.0.0.1'): Promise<number> {
  for (let port = Number(wanted) || FIRST_PORT; ; port++) {
    try {
      await listen(port, host)
      return port
    } catch (error) {
      if (wanted || (error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error
    }
  }
}
