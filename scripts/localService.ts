import { getRequestListener } from '@hono/node-server'
import type { Duplex } from 'node:stream'
import type { Plugin } from 'vite'

type Chat = typeof import('../service/areas/chat/chatServer')
type Records = typeof import('../service/core/db')
type Service = typeof import('../service/core/server')

const OURS = /^\/(upfile|operator|shadowv2|appmd|idols\/|m\/)/

/** With `npm run dev` the local service answers on the same address, and begins anew when it changes. */
export function localService(): Plugin {
  const chats = new Set<Duplex>()
  let known: Records['db'] | undefined
  let hasChanged = false
  let last: Promise<unknown> = Promise.resolve()

  return {
    name: 'local-service',
    apply: () => !process.env.VITEST,

    configureServer({ environments, httpServer, middlewares, ssrLoadModule }) {
      async function loadNow<Module>(path: string) {
        // A module made anew alone would refer to records that the others have no more.
        if (hasChanged) environments.ssr.moduleGraph.invalidateAll()
        hasChanged = false
        const loaded = (await ssrLoadModule(path)) as Module
        const { db } = (await ssrLoadModule('/service/core/db.ts')) as Records
        // Who is signed in stays so.
        if (known && known !== db) db.sessions = known.sessions
        known = db
        return loaded
      }

      /** One after the other: what changes while modules load is there for the next call. */
      function load<Module>(path: string) {
        const loading = last.then(() => loadNow<Module>(path))
        last = loading.catch(() => {})
        return loading
      }

      middlewares.use(async (request, response, next) => {
        if (request.method !== 'POST' && !OURS.test(request.url!)) return next()
        try {
          const { service } = await load<Service>('/service/core/server.ts')
          await getRequestListener(service.fetch)(request, response)
        } catch (error) {
          next(error)
        }
      })

      httpServer!.on('upgrade', async (request, socket: Duplex, head) => {
        if (request.url !== '/im') return
        chats.add(socket.on('close', () => chats.delete(socket)))
        try {
          const { upgrade } = await load<Chat>('/service/areas/chat/chatServer.ts')
          upgrade(request, socket, head)
        } catch {
          socket.destroy()
        }
      })
    },

    hotUpdate({ modules }) {
      if (this.environment.name !== 'ssr' || !modules.length) return
      hasChanged = true
      chats.forEach((socket) => socket.destroy())
      return []
    },
  }
}
