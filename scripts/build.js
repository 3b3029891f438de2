import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { build } from 'vite'

const STAMP = 'node_modules/.cache/built'
const SOURCES =
  'art pieces scripts service src index.html vite.config.ts package-lock.json .env .env.local'

/** Returns a hash of all files and environment settings that affect the build. */
function state() {
  const hash = createHash('sha256')
  const add = (path) => {
    const stats = statSync(path, { throwIfNoEntry: false })
    if (stats?.isDirectory()) for (const name of readdirSync(path)) add(`${path}/${name}`)
    else if (stats) hash.update(`${path} ${stats.size} ${stats.mtimeMs}\n`)
  }
  SOURCES.split(' ').forEach(add)
  const settings = Object.entries(process.env).filter(([name]) => name.startsWith('VITE_'))
  return hash.update(JSON.stringify(settings.sort())).digest('hex')
}

const app = () => build({ logLevel: 'warn' })

/** Builds the page that shows all components. */
const pieces = () =>
  build({
    logLevel: 'warn',
    root: 'pieces',
    base: '/pieces/',
    configFile: 'vite.config.ts',
    publicDir: false,
    envDir: '..',
    build: { outDir: '../dist/pieces', emptyOutDir: true },
  })

/** Builds the local service into one file, which starts faster. */
const buildService = () =>
  build({
    logLevel: 'warn',
    configFile: false,
    publicDir: false,
    resolve: { tsconfigPaths: true },
    build: {
      ssr: 'service/main.ts',
      outDir: 'build',
      // The folder may also contain a build for a trial.
      emptyOutDir: false,
      target: 'node20',
      rolldownOptions: { checks: { bundlerTimings: false } },
    },
  })

/** Builds everything, unless nothing has changed since the last build. */
export async function buildAll() {
  const now = state()
  const isBuilt = ['dist/pieces', 'build/main.js', STAMP].every((path) => existsSync(path))
  if (isBuilt && now === readFileSync(STAMP, 'utf8')) return
  console.log('building the app …')
  await app()
  await Promise.all([pieces(), buildService()])
  mkdirSync('node_modules/.cache', { recursive: true })
  writeFileSync(STAMP, now)
}
