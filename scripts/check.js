import { spawn } from 'node:child_process'
import './install.js'

/** Checks types, lint rules and formatting in parallel. Only prints problems. */
const CACHE = 'node_modules/.cache'
const steps = [
  `vue-tsc --noEmit --incremental --tsBuildInfoFile ${CACHE}/types.json`,
  `eslint . --cache --cache-location ${CACHE}/eslint/`,
  'prettier --check --log-level warn --cache .',
]

/** Runs a step and returns whether it succeeded. Prints its output at the end, so that steps don't mix. */
const passes = (step) =>
  new Promise((done) => {
    const run = spawn(`npx ${step}`, { shell: true })
    let said = ''
    for (const stream of [run.stdout, run.stderr]) stream.on('data', (text) => (said += text))
    run.on('close', (code) => {
      if (said.trim()) console.log(`${step.split(' ')[0]}\n${said}`)
      done(code === 0)
    })
  })

const results = await Promise.all(steps.map(passes))
process.exitCode = results.every(Boolean) ? 0 : 1
