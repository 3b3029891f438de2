import { networkInterfaces } from 'node:os'

/** Serves the built app together with the local service. */
process.env.TZ = 'Asia/Shanghai'
process.on('disconnect', () => process.exit())

const { start } = await import('../build/main.js')
const { HOST, PORT } = process.env
const port = await start(PORT, HOST)
export const address = `http://localhost:${port}`

const inNetwork = Object.values(networkInterfaces())
  .flat()
  .find(({ family, internal }) => family === 'IPv4' && !internal)
const phone = HOST && inNetwork ? `  手机访问   http://${inNetwork.address}:${port}\n` : ''
console.log(`\n  Zelvo      ${address}\n  运营台     ${address}/operator\n${phone}`)
