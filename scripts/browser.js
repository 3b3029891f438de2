import { execFileSync, spawnSync } from 'node:child_process'
import { existsSync, mkdirSync, renameSync, rmSync } from 'node:fs'
import { resolve } from 'node:path'
import { chromium } from '@playwright/test'

/** In the folder of the package, so that a new version of it brings its own browser. */
const FOLDER = resolve('node_modules/@sparticuz/chromium/unpacked')

/** Where the packed browser doesn't run, the first of these that is there. Playwright can fetch its own. */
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
 * The package unpacks into the folder for temporary files, and the libraries only where it takes the machine
 * for one in the cloud. The folder gets its name last: one that was stopped half-way doesn't count.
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

/** The packed browser, which is made for Linux on x64, with the libraries and fonts that the machine lacks. */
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
  // Web pages inside the app share its process, as in the packed browser: else they hear no tap of the tests.
  if (executablePath) return { executablePath, args: ['--disable-site-isolation-trials'] }
  console.error('No browser could be fetched: please install Chrome or Chromium.')
  process.exit(1)
}

/** How Playwright launches a browser on this machine: for journeys, figures and screens. */
export const launchOptions = () => packed() ?? installed()
