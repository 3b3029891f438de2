import { loadEnv, runnerImport } from 'vite'

/** Serves the app as it was built, together with the local service. */
process.env.TZ = 'Asia/Shanghai'
process.on('disconnect', () => process.exit())
const { module } = await runnerImport('./service/main.ts', {
  logLevel: 'warn',
  resolve: { tsconfigPaths: true },
  define: { 'import.meta.env': loadEnv('production', '.') },
})
export const address = await module.start()
console.log(`\n  Zelvo      ${address}\n  运营台     ${address}/operator\n`)
