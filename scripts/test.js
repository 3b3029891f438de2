import { spawnSync } from 'node:child_process'
import './install.js'

/** Runs all tests. With an area's name (`npm test ledger`), runs only the test files whose path contains it. */
const names = process.argv.slice(2)
const steps = [
  'vitest/vitest.mjs run --passWithNoTests',
  '@playwright/test/cli.js test --pass-with-no-tests',
]
for (const step of steps) {
  const [tool, ...options] = step.split(' ')
  const run = [`node_modules/${tool}`, ...options, ...names]
  const { status } = spawnSync(process.execPath, run, { stdio: 'inherit' })
  if (status !== 0) process.exit(status ?? 1)
}
