import { getRequestListener } from '@hono/node-server'
import type { Hono } from 'hono'
import type { Plugin } from 'vite'

/** With `npm run dev` the local service answers on the same address, reloaded when it changes. */
export function localService(): Plugin {
  return {
    name: 'local-service',
    apply: () => !process.env.VITEST,
    configureServer(server) {
      void server
        .ssrLoadModule('/service/areas/chat/chatServer.ts')
        .then(({ startChat }) => startChat(server.httpServer))
      server.middlewares.use(async (request, response, next) => {
        const ours =
          request.method === 'POST' ||
          /^\/(upfile|operator|shadowv2|appmd|idols\/|m\/)/.test(request.url!)
        if (!ours) return next()
        const { service } = (await server.ssrLoadModule('/service/core/server.ts')) as {
          service: Hono
        }
        await getRequestListener(service.fetch)(request, response)
      })
    },
  }
}
