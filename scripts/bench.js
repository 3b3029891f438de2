import './install.js'

/**
 * Prints what the start costs, on a processor slowed four times and on a phone's line. Figures to keep in
 * sight, no test.
 */
const { chromium } = await import('@playwright/test')
const { launchOptions } = await import('./browser.js')
const { buildAll } = await import('./build.js')

const ROUNDS = 5
await buildAll()
const { address } = await import('./serve.js')
const browser = await chromium.launch(launchOptions())

const HOME = '[data-page="pages/index/index"]'
/** A page that nothing fetches ahead. */
const PAGE = 'pages/resource/classic'

/** Opens an address if one is given, and gives the time until something on that page is painted. */
const painted = (page, selector, hash) =>
  page.evaluate(
    async ([wanted, address]) => {
      const start = address ? performance.now() : 0
      if (address) location.hash = address
      while (!document.querySelector(wanted)) await new Promise(requestAnimationFrame)
      await new Promise(requestAnimationFrame)
      return performance.now() - start
    },
    [selector, hash],
  )

async function round(slow) {
  const context = await browser.newContext({ viewport: { width: 375, height: 812 } })
  const page = await context.newPage()
  await slow(await context.newCDPSession(page))
  /** The scripts and style sheets that were asked for. */
  const files = []
  page.on('request', (file) => {
    if (['script', 'stylesheet'].includes(file.resourceType())) files.push(file)
  })
  await page.goto(`${address}/#/pages/index/index`, { waitUntil: 'commit' })
  const usable = await painted(page, `${HOME} input[type=search]`)
  const first = files.splice(0)
  const content = await painted(page, `${HOME} .van-swipe img[src]:not([hidden])`)
  await page.waitForLoadState('networkidle')
  files.length = 0
  const opened = await painted(page, `[data-page="${PAGE}"] .content`, `#/${PAGE}`)
  const sizes = await Promise.all(first.map((file) => file.sizes()))
  await context.close()
  const bytes = sizes.reduce((sum, { responseBodySize }) => sum + responseBodySize, 0)
  return { usable, content, opened, files: first.length, bytes, more: files.length }
}

async function figures(slow) {
  const rounds = []
  for (let i = 0; i < ROUNDS; i++) rounds.push(await round(slow))
  const median = (name) => rounds.map((row) => row[name]).toSorted((a, b) => a - b)[ROUNDS >> 1]
  return Object.fromEntries(Object.keys(rounds[0]).map((name) => [name, Math.round(median(name))]))
}

const processor = await figures((phone) =>
  phone.send('Emulation.setCPUThrottlingRate', { rate: 4 }),
)
const line = await figures((phone) =>
  phone.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: 150,
    downloadThroughput: 1_600_000 / 8,
    uploadThroughput: 750_000 / 8,
  }),
)

console.log(`
  the first screen             ${line.files} files, ${(line.bytes / 1024).toFixed(1)} KB   (at most 7, 100 KB)

  on a processor slowed four times
  home tab usable after        ${processor.usable} ms   (at most 600)
  a page opens in              ${processor.opened} ms

  on a line of 150 ms and 1.6 Mbit/s
  home tab usable after        ${line.usable} ms   (at most 1600)
  with its content after       ${line.content} ms   (at most 2400)
  a page opens in              ${line.opened} ms, with ${line.more} files   (at most 3)
`)
process.exit()
