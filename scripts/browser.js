import { execFileSync, spawnSync } from 'node:child_process'
import { existsSync, mkdirSync, renameSync, rmSync } from 'node:fs'
import { resolve } from 'node:path'
import { chromium } from '@playwright/test'

/** The folder is inside the package, so a new version of the package brings its own browser. */
const FOLDER = resolve('node_modules/@sparticuz/chromium/unpacked')

/** Browsers to use if the packed one doesn't run. Playwright can download the first one. */
const INSTALLED = [
  chromium.executablePath(),
  '/usr/bin/chromium',
  '/opt/google/chrome/chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  'C:/Program Files/Google/Chrome/Application/chrome.exe',
  'C:/Program Files (x86)/Microsoft/Edge/Application/msedge.exe',
]

/**
 * Unpacks the browser. The package unpacks into the temporary folder, and includes the libraries only on a cloud
 * machine, so both are simulated. The folder gets its final name at the end, so an interrupted run doesn't count.
 */
function unpack() {
  const begun = `${FOLDER}-begun`
  rmSync(begun, { recursive: true, force: true })
  mkdirSync(begun)
  const work = `import('@sparticuz/chromium').then((chromium) => chromium.default.executablePath())`
  const env = { ...process.env, TMPDIR: begun, AWS_LAMBDA_JS_RUNTIME: 'nodejs20.x' }
  execFileSync(process.execPath, ['-e', work], { env })
  renameSync(begun, FOLDER)
}

/** Returns the packed browser, with the libraries and fonts that the machine lacks. It only runs on Linux with x64. */
function packed() {
  if (process.platform !== 'linux' || process.arch !== 'x64') return undefined
  if (!existsSync(FOLDER)) unpack()
  const executablePath = `${FOLDER}/chromium`
  const env = { ...process.env }
  const starts = () => spawnSync(executablePath, ['--version'], { env }).status === 0
  if (!existsSync('/etc/fonts')) env.XDG_DATA_HOME = FOLDER
  if (!starts()) env.LD_LIBRARY_PATH = `${FOLDER}/al2023/lib`
  return starts() ? { executablePath, env } : undefined
}

function installed() {
  const find = () => INSTALLED.find((path) => existsSync(path))
  if (!find()) {
    console.log('fetching a browser …')
    const install = ['node_modules/@playwright/test/cli.js', 'install', '--no-shell', 'chromium']
    spawnSync(process.execPath, install)
  }
  const executablePath = find()
  // Frames must share the app's process, as in the packed browser. Otherwise they don't receive the taps of the tests.
  if (executablePath) return { executablePath, args: ['--disable-site-isolation-trials'] }
  console.error('No browser could be fetched: please install Chrome or Chromium.')
  process.exit(1)
}

/** Returns Playwright's launch options for this machine. */
export const launchOptions = () => packed() ?? installed()
