import './install.js'

/** From a fresh clone to the running app: installs what is missing, builds, serves. */
const { build } = await import('vite')
await build({ logLevel: 'warn' })
await import('./serve.js')
