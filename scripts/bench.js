import './install.js'

/**
 * Measures how fast the app starts with a processor slowed down four times, and on a mobile network. Fails if the app
 * loads too many files or kilobytes. Times above their limit are only marked, because they depend on the machine.
 */
const { chromium } = await import('@playwright/test')
const { launchOptions } = await import('./browser.js')
const { buildAll } = await import('./build.js')

const ROUNDS = 5
await buildAll()
const { address } = await import('./serve.js')
const browser = await chromium.launch(launchOptions())

const HOME = '[data-page="pages/index/index"]'
/** Page that the app doesn't prefetch. */
const PAGE = 'pages/resource/classic'

/** Pages that users share, and the selector of their first readable content. */
const LINKS = [
  'idols/detail?id=1',
  'star/detail?id=6009&starid=1',
  'benefit/detail?id=1',
  'star/anony/detail?id=3003',
  'mall/detail?id=1',
]
const CONTENT = '.content :is(.stack, .van-swipe)'

/** Returns the time until an element is painted. Opens `hash` first, if given. */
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

const newPhone = () => browser.newContext({ viewport: { width: 375, height: 812 } })

/** Opens a page, by default with an empty cache, and waits until the element is painted. */
async function visit(slow, path, selector, phone) {
  const context = phone ?? (await newPhone())
  const page = await context.newPage()
  await slow(await context.newCDPSession(page))
  /** Requested scripts and style sheets. */
  const files = []
  page.on('request', (file) => {
    if (['script', 'stylesheet'].includes(file.resourceType())) files.push(file)
  })
  await page.goto(`${address}/#/pages/${path}`, { waitUntil: 'commit' })
  const usable = await painted(page, selector)
  const first = files.splice(0)
  const bytes = async () => {
    const sizes = await Promise.all(first.map((file) => file.sizes()))
    return sizes.reduce((sum, { responseBodySize }) => sum + responseBodySize, 0)
  }
  return { context, page, files, usable, first: first.length, bytes }
}

const openHome = (slow) => visit(slow, 'index/index', `${HOME} input[type=search]`)

async function round(slow) {
  const { context, page, files, usable, first, bytes } = await openHome(slow)
  const content = await painted(page, `${HOME} .van-swipe img[src]:not([hidden])`)
  await page.waitForLoadState('networkidle')
  files.length = 0
  const opened = await painted(page, `[data-page="${PAGE}"] .content`, `#/${PAGE}`)
  const row = { usable, content, opened, files: first, bytes: await bytes(), more: files.length }
  await context.close()
  return row
}

/** Measures only the first content of a visit. */
async function begin(visited) {
  const { context, usable, first, bytes } = await visited
  const row = { usable, files: first, bytes: await bytes() }
  await context.close()
  return row
}

/** Measures the first visit to a page, and the next one after the app was closed. */
async function comeBack(slow, path, selector) {
  const context = await newPhone()
  const begun = await visit(slow, path, selector, context)
  await begun.page.waitForLoadState('networkidle')
  await begun.page.close()
  const again = await visit(slow, path, selector, context)
  await context.close()
  return { first: begun.usable, later: again.usable }
}

/** Returns the median of each figure. */
async function figures(play) {
  const rounds = []
  for (let i = 0; i < ROUNDS; i++) rounds.push(await play())
  const median = (name) => rounds.map((row) => row[name]).toSorted((a, b) => a - b)[ROUNDS >> 1]
  return Object.fromEntries(Object.keys(rounds[0]).map((name) => [name, Math.round(median(name))]))
}

const slowProcessor = (phone) => phone.send('Emulation.setCPUThrottlingRate', { rate: 4 })
const slowLine = (phone) =>
  phone.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: 150,
    downloadThroughput: 1_600_000 / 8,
    uploadThroughput: 750_000 / 8,
  })
const slowBoth = (phone) => Promise.all([slowProcessor(phone), slowLine(phone)])

const processor = await figures(() => round(slowProcessor))
const line = await figures(() => round(slowLine))
const links = { 'home tab': await figures(() => begin(openHome(slowBoth))) }
for (const link of LINKS) {
  links[link] = await figures(() => begin(visit(slowBoth, link, CONTENT)))
}

/** Pages with content from the configuration, and how long a return may take compared with the first visit. */
const RETURNS = [
  ['home tab', 'index/index', `${HOME} .tiles`, 0.85],
  ['market/customize', 'market/customize', '.tags button', 1],
]
const returns = []
for (const [network, slow] of [
  ['fast', async () => {}],
  ['slow', slowBoth],
]) {
  for (const [name, path, selector, most] of RETURNS) {
    const { first, later } = await figures(() => comeBack(slow, path, selector))
    returns.push({ name: `${name}, ${network}`, first, later, most: Math.round(first * most) })
  }
}

/** Formats a figure with its limit, and marks it if it exceeds the limit. */
function limited(figure, unit, most) {
  const isOver = figure > most
  if (isOver && unit !== 'ms') process.exitCode = 1
  return `${figure} ${unit} (at most ${most}${isOver ? ', EXCEEDED' : ''})`
}
const size = ({ bytes }, most) => limited(Number((bytes / 1024).toFixed(1)), 'KB', most)

/** A shared page may take at most 1.6 times as long as the home tab. */
const MOST = Math.round(links['home tab'].usable * 1.6)
const rows = Object.entries(links).map(([name, { usable, files, bytes }]) =>
  [name.padEnd(28), limited(usable, 'ms', MOST), `${files} files`, size({ bytes }, 160)].join('  '),
)
const returnRows = returns.map(({ name, first, later, most }) =>
  [name.padEnd(28), `${first} ms`, `then ${limited(later, 'ms', most)}`].join('  '),
)

console.log(`
  the first screen             ${limited(line.files, 'files', 8)}, ${size(line, 100)}

  on a processor slowed down four times
  home tab usable after        ${limited(processor.usable, 'ms', 600)}
  a page opens in              ${processor.opened} ms

  on a network of 150 ms and 1.6 Mbit/s
  home tab usable after        ${limited(line.usable, 'ms', 1600)}
  with its content after       ${limited(line.content, 'ms', 2400)}
  a page opens in              ${line.opened} ms, with ${limited(line.more, 'files', 3)}

  a first visit with both, until the content is visible
  ${rows.join('\n  ')}

  a first visit and the next one, on a fast network and with both
  ${returnRows.join('\n  ')}
`)
process.exit()
