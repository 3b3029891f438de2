import { serve, type ServerType } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import type { AddressInfo } from 'node:net'
import { upgrade } from './areas/chat/chatServer'
import { clockAhead } from './core/clock'
import { service } from './core/server'

/** Serves the built app and the service on one address. */
const app = new Hono()
  // The first page needs the operator's clock at once, before the phone has connected to the events.
  .use('/', async ({ header }, next) => {
    header('Server-Timing', `clock;dur=${clockAhead()}`)
    await next()
  })
  .get(
    '*',
    serveStatic({
      root: 'dist',
      precompressed: true,
      // The names of the assets change with their content. Any other file may change with the next build.
      onFound: (_, { req, header }) =>
        header(
          'Cache-Control',
          req.path.startsWith('/assets/') ? 'max-age=31536000, immutable' : 'no-cache',
        ),
    }),
  )
  // Other apps encode or drop the `#` in shared links. The README has the same rule for nginx.
  .get('*', async ({ req, redirect }, next) => {
    const { pathname, search } = new URL(req.url)
    const page = /^\/+(?:%23)?(?:\/|%2F)?(pages\W.+)/i.exec(pathname)?.[1]
    return page ? redirect(`/#/${page}${search}`) : next()
  })
  .route('/', service)

const FIRST_PORT = 8080
/** Time (ms) for a request to arrive. The default of five minutes is too short for a video on a slow connection. */
const LONGEST_UPLOAD = 3_600_000

function listen(port: number, hostname: string): Promise<ServerType> {
  return new Promise((resolve, reject) => {
    const serverOptions = { requestTimeout: LONGEST_UPLOAD }
    const server = serve({ fetch: app.fetch, port, hostname, serverOptions }, () => resolve(server))
    server.on('upgrade', upgrade).on('error', reject)
  })
}

/** Starts at the given port (0 means any free one), or at the first free one from 8080 on. Returns the port. */
export async function start(wanted?: string, host = '127.0.0.1'): Promise<number> {
  for (let port = Number(wanted || FIRST_PORT); ; port++) {
    try {
      const server = await listen(port, host)
      return (server.address() as AddressInfo).port
    } catch (error) {
      if (wanted || (error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error
    }
  }
}
