import { execSync } from 'node:child_process'
import { existsSync, statSync } from 'node:fs'

/** Installs the packages if they are missing or older than the lock file. */
const installed = 'node_modules/.package-lock.json'
const time = (file) => statSync(file).mtimeMs

if (!existsSync(installed) || time(installed) < time('package-lock.json')) {
  console.log('installing packages …')
  execSync('npm ci --no-audit --no-fund --loglevel=error', { stdio: 'inherit' })
}
