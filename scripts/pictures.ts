import { fileURLToPath } from 'node:url'
import { runnerImport, type Plugin } from 'vite'

/** Draws the app's own pictures before the app is built or served. */
export function pictures(): Plugin {
  const path = (relative: string) => fileURLToPath(new URL(relative, import.meta.url))
  return {
    name: 'pictures',
    // Unit tests need no pictures, and run beside the build.
    apply: () => !process.env.VITEST,
    async configResolved({ logger }) {
      const { module } = await runnerImport<typeof import('../art/build')>(path('../art/build.ts'))
      const begin = () => logger.info('drawing pictures …')
      await module.writePictures(path('../public/static/image'), begin)
    },
  }
}
