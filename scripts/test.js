import { spawnSync } from 'node:child_process'
import './install.js'

/** Runs every test, or with the name of an area (`npm test ledger`) those whose path has it. */
const names = process.argv.slice(2)
const steps = ['vitest run --passWithNoTests', 'playwright test --pass-with-no-tests']
for (const step of steps) {
  const { status } = spawnSync('npx', [...step.split(' '), ...names], { stdio: 'inherit' })
  if (status) process.exit(status)
}
