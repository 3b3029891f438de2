import './install.js'

/** Installs missing packages, builds the app and serves it. */
const { buildAll } = await import('./build.js')
await buildAll()
await import('./serve.js')
