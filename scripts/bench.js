import './install.js'

/** Prints what the start costs on a processor slowed four times. Figures to keep in sight, no test. */
const { gzipSync } = await import('node:zlib')
const { chromium } = await import('@playwright/test')
const { default: packed } = await import('@sparticuz/chromium')
const { buildAll } = await import('./build.js')

const ROUNDS = 5
await buildAll()
const { address } = await import('./serve.js')
const browser = await chromium.launch({ executablePath: await packed.executablePath() })

const median = (times) => times.toSorted((a, b) => a - b)[Math.floor(times.length / 2)]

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

async function round() {
  const context = await browser.newContext({ viewport: { width: 375, height: 812 } })
  const page = await context.newPage()
  const devtools = await context.newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  const scripts = []
  const note = (response) =>
    response.request().resourceType() === 'script' && scripts.push(response.body())
  page.on('response', note)
  await page.goto(`${address}/#/pages/index/index`, { waitUntil: 'commit' })
  const home = await painted(page, '[data-page="pages/index/index"] input[type=search]')
  page.off('response', note)
  const bytes = (await Promise.all(scripts)).reduce((sum, body) => sum + gzipSync(body).length, 0)

  await page.waitForLoadState('networkidle')
  const opened = await painted(page, '[data-page="pages/market/index"]', '#/pages/market/index')
  await context.close()
  return { bytes, home, opened }
}

const rounds = []
for (let i = 0; i < ROUNDS; i++) rounds.push(await round())
const of = (name) => Math.round(median(rounds.map((figures) => figures[name])))
console.log(`
  script of the first screen   ${(of('bytes') / 1024).toFixed(1)} KB compressed   (at most 100)
  home tab usable after        ${of('home')} ms   (at most 600)
  a page opens in              ${of('opened')} ms
`)
process.exit()
