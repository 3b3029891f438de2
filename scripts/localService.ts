import { getRequestListener } from '@hono/node-server'
import type { Duplex } from 'node:stream'
import type { Plugin } from 'vite'

type Chat = typeof import('../service/areas/chat/chatServer')
type Records = typeof import('../service/core/db')
type Service = typeof import('../service/core/server')
type Running = Pick<Chat, 'upgrade'> & Pick<Records, 'db'> & Pick<Service, 'service'>

const OURS = /^\/(upfile|operator|shadowv2|appmd|idols\/|m\/)/

/**
 * Runs the local service on the same address as `npm run dev`, and restarts it when one of its files is saved. The
 * restart resets its records to the sample data, so the app reloads.
 */
export function localService(): Plugin {
  const chats = new Set<Duplex>()
  let running: Promise<Running> | undefined
  let restart = () => {}

  return {
    name: 'local-service',
    apply: () => !process.env.VITEST,

    configureServer({ config, environments, httpServer, middlewares, ssrLoadModule }) {
      // The service counts days in the time zone of its process. `serve.js` sets the same one.
      process.env.TZ = 'Asia/Shanghai'
      async function start(before?: Running): Promise<Running> {
        // All modules have to be loaded again, so that none keeps the old records.
        environments.ssr.moduleGraph.invalidateAll()
        const { service } = (await ssrLoadModule('/service/core/server.ts')) as Service
        const { upgrade } = (await ssrLoadModule('/service/areas/chat/chatServer.ts')) as Chat
        const { db } = (await ssrLoadModule('/service/core/db.ts')) as Records
        if (before) db.sessions = before.db.sessions
        return { service, upgrade, db }
      }

      let starts = 0
      restart = () => {
        const mine = ++starts
        const last = Promise.resolve(running).catch(() => undefined)
        running = last.then(async (before) => {
          // Several files may be saved at once. Only the last change restarts the service.
          if (before && mine !== starts) return before
          try {
            const started = await start(before)
            chats.forEach((socket) => socket.destroy())
            if (mine > 1) environments.client.hot.send({ type: 'full-reload' })
            return started
          } catch (error) {
            if (!before) throw error
            // Vite has already printed the error.
            config.logger.warn('The local service keeps running without the last change.')
            return before
          }
        })
        running.catch(() => {})
      }
      restart()

      middlewares.use(async (request, response, next) => {
        if (request.method !== 'POST' && !OURS.test(request.url!)) return next()
        try {
          const { service } = await running!
          await getRequestListener(service.fetch)(request, response)
        } catch (error) {
          next(error)
        }
      })

      httpServer!.on('upgrade', async (request, socket: Duplex, head) => {
        if (request.url !== '/im') return
        chats.add(socket.on('close', () => chats.delete(socket)))
        try {
          const { upgrade } = await running!
          upgrade(request, socket, head)
        } catch {
          socket.destroy()
        }
      })
    },

    hotUpdate({ modules }) {
      if (this.environment.name !== 'ssr' || !modules.length) return
      restart()
      return []
    },
  }
}
