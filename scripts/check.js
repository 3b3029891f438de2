import { spawn } from 'node:child_process'
import './install.js'

/** Types, lint and format, side by side. What has nothing to say stays silent. */
const CACHE = 'node_modules/.cache'
const steps = [
  `vue-tsc --noEmit --incremental --tsBuildInfoFile ${CACHE}/types.json`,
  `eslint . --cache --cache-location ${CACHE}/eslint/`,
  'prettier --check --log-level warn --cache .',
]

/** Runs a step and gives whether it found nothing; what it said is printed in one piece. */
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
