import { build } from 'vite'

/** Builds the app, and beside it the page that shows its pieces. */
export async function buildAll() {
  await build({ logLevel: 'warn' })
  await build({
    logLevel: 'warn',
    root: 'pieces',
    base: '/pieces/',
    configFile: 'vite.config.ts',
    publicDir: false,
    envDir: '..',
    build: { outDir: '../dist/pieces', emptyOutDir: true },
  })
}
