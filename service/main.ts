import { serve, type ServerType } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import type { Server } from 'node:http'
import { startChat } from './areas/chat/chatServer'
import { service } from './core/server'

/** Serves the built app and the service on one address, for this machine alone. */
const app = new Hono()
  .use('/assets/*', async ({ header }, next) => {
    header('Cache-Control', 'max-age=31536000, immutable')
    await next()
  })
  .get('*', serveStatic({ root: 'dist' }))
  .route('/', service)

const FIRST_PORT = 8080

function listen(port: number): Promise<ServerType> {
  return new Promise((resolve, reject) => {
    const server = serve({ fetch: app.fetch, port, hostname: '127.0.0.1' }, () => {
      startChat(server as Server)
      resolve(server)
    })
    server.on('error', reject)
  })
}

/** Starts at the port given, else at the first free one from 8080 on, and gives the address. */
export async function start(wanted = process.env.PORT): Promise<string> {
  if (wanted) await listen(Number(wanted))
  let port = Number(wanted) || FIRST_PORT
  while (!wanted) {
    try {
      await listen(port)
      break
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error
      port++
    }
  }
  return `http://localhost:${port}`
}
