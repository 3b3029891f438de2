import { spawn } from 'node:child_process'
import './install.js'

/** Runs all tests. With an area's name (`npm test ledger`), runs only the test files whose path contains it. */
const names = process.argv.slice(2)

/** Runs a step and gives its exit code. */
const run = (step) =>
  new Promise((done) => {
    const [tool, ...options] = step.split(' ')
    const args = [`node_modules/${tool}`, ...options, ...names]
    const child = spawn(process.execPath, args, { stdio: 'inherit' })
    child.on('close', (code) => done(code ?? 1))
  })

async function build() {
  const { buildAll } = await import('./build.js')
  await buildAll()
}

// All journeys need the built app. Its build leaves most processors idle, so the unit tests run beside it.
const [failed] = await Promise.all([
  run('vitest/vitest.mjs run --passWithNoTests'),
  names.length ? undefined : build(),
])
process.exitCode = failed || (await run('@playwright/test/cli.js test --pass-with-no-tests'))
