import './install.js'

/** From a fresh clone to the running app: installs what is missing, builds, serves. */
const { buildAll } = await import('./build.js')
await buildAll()
await import('./serve.js')
