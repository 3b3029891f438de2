import { mkdirSync } from 'node:fs'
import './install.js'

/**
 * Creates the picture at the top of the README: three screens of a signed-in fan, side by side. The machine needs a
 * Chinese font.
 */
const { chromium } = await import('@playwright/test')
const { default: sharp } = await import('sharp')
const { launchOptions } = await import('./browser.js')
const { buildAll } = await import('./build.js')

const SCREENS = ['index/index', 'idols/detail?id=1', 'market/index']
const PICTURE = 'docs/screens.webp'
const [WIDTH, HEIGHT, GAP] = [750, 1624, 60]

await buildAll()
const { address } = await import('./serve.js')
const signIn = await fetch(`${address}/operator/sessions/${encodeURIComponent('登录')}`, {
  method: 'POST',
  body: JSON.stringify({ phone: '13800000001' }),
})
const { result: session } = await signIn.json()

const browser = await chromium.launch(launchOptions())
const phone = await browser.newContext({
  viewport: { width: WIDTH / 2, height: HEIGHT / 2 },
  deviceScaleFactor: 2,
  isMobile: true,
  hasTouch: true,
  locale: 'zh-CN',
  timezoneId: 'Asia/Shanghai',
  reducedMotion: 'reduce',
})
await phone.addInitScript(
  (token) => localStorage.setItem('_TOKEN_', JSON.stringify(token)),
  session.token,
)

const frame = (style) =>
  Buffer.from(
    `<svg width="${WIDTH}" height="${HEIGHT}"><rect x="1" y="1" width="${WIDTH - 2}" height="${HEIGHT - 2}" rx="56" ${style}/></svg>`,
  )

async function screen(path) {
  const page = await phone.newPage()
  await page.goto(`${address}/#/pages/${path}`, { waitUntil: 'networkidle' })
  return sharp(await page.screenshot())
    .composite([
      { input: frame('fill="none" stroke="#d3d6e0" stroke-width="2"') },
      { input: frame('fill="#fff"'), blend: 'dest-in' },
    ])
    .png()
    .toBuffer()
}

const screens = []
for (const path of SCREENS) {
  screens.push({ input: await screen(path), left: screens.length * (WIDTH + GAP), top: 0 })
}
mkdirSync('docs', { recursive: true })
const width = SCREENS.length * (WIDTH + GAP) - GAP
const ground = { width, height: HEIGHT, channels: 4, background: '#0000' }
const { size } = await sharp({ create: ground }).composite(screens).webp().toFile(PICTURE)
console.log(`  ${PICTURE}   ${Math.round(size / 1024)} KB\n`)
process.exit()
