import { spawn, type ChildProcess } from 'node:child_process'
import { createServer, type AddressInfo } from 'node:net'
import {
  test as base,
  expect,
  type Locator,
  type Page,
  type Request,
  type Route,
} from '@playwright/test'
import sharp from 'sharp'

/** A port that nobody uses: several checkouts may run their tests at the same time. */
const freePort = () =>
  new Promise<number>((found) => {
    const server = createServer().listen(0, '127.0.0.1', () => {
      const { port } = server.address() as AddressInfo
      server.close(() => found(port))
    })
  })

/** The local service of one worker. It can be stopped and started, and its operator's buttons pressed. */
export class Service {
  readonly url: string
  private process?: ChildProcess

  constructor(private readonly port: number) {
    this.url = `http://localhost:${port}`
  }

  async start() {
    this.process = spawn('node', ['scripts/serve.js'], {
      env: { ...process.env, PORT: String(this.port) },
      // The service ends when this channel closes, however its worker ended.
      stdio: ['ignore', 'pipe', 'inherit', 'ipc'],
    })
    await new Promise<void>((ready, failed) => {
      this.process!.stdout!.once('data', () => ready())
      this.process!.once('exit', (code) => failed(new Error(`service ended with ${code}`)))
    })
  }

  async stop() {
    const gone = new Promise((resolve) => this.process!.once('exit', resolve))
    this.process!.kill()
    await gone
  }

  /** Presses a button of a desk on the operator page. */
  async operate(desk: string, action: string, fields: Record<string, unknown> = {}) {
    const response = await fetch(`${this.url}/operator/${desk}/${encodeURIComponent(action)}`, {
      method: 'POST',
      body: JSON.stringify(fields),
    })
    const { result } = (await response.json()) as { result?: Record<string, string> }
    expect(response.ok, `operator: ${desk}/${action}`).toBe(true)
    return result
  }

  /** The rows of a desk: what its records say now. */
  async desk(name: string): Promise<{ id: string | number; text: string }[]> {
    const desks = (await (await fetch(`${this.url}/operator/desks`)).json()) as {
      name: string
      rows: { id: string | number; text: string }[]
    }[]
    return desks.find((desk) => desk.name === name)!.rows
  }
}

/** Tells each short text over the page (a toast) as it appears: on a busy machine it is gone before a look. */
function watchToasts() {
  const shown = new WeakMap<Element, string>()
  new MutationObserver(() => {
    for (const toast of document.querySelectorAll<HTMLElement>('.van-toast')) {
      const text = toast.style.display === 'none' ? '' : (toast.textContent ?? '')
      if (text && text !== shown.get(toast)) void window.toastShown(text)
      shown.set(toast, text)
    }
  }).observe(document, { subtree: true, childList: true, characterData: true, attributes: true })
}

/**
 * What opens or closes something takes no taps for a moment, which a person never notices. Where nothing slides,
 * a fraction of it is enough.
 */
function hurryShield() {
  if (!matchMedia('(prefers-reduced-motion: reduce)').matches) return
  const style = new CSSStyleSheet()
  style.replaceSync('.shield { animation-delay: 0.03s !important }')
  document.adoptedStyleSheets.push(style)
}

declare global {
  interface Window {
    toastShown(text: string): Promise<void>
  }
}

interface PickedFile {
  name: string
  mimeType: string
  buffer: Buffer
}

/** A picture as it lies on a phone: it knows where it was taken. */
export async function picture(): Promise<PickedFile> {
  const photo = sharp({
    create: { width: 900, height: 600, channels: 3, background: '#ffd300' },
  }).withExif({ IFD3: { GPSLatitudeRef: 'N', GPSLatitude: '31/1 13/1 30/1' } })
  return { name: 'picture.png', mimeType: 'image/png', buffer: await photo.png().toBuffer() }
}

/** What people type is there to be read, also when it looks like a tag. */
export const TYPED = '尺码 S<M<L，<b>不议价</b>'

/** A second of video in the fewest bytes. */
export const VIDEO = Buffer.from(
  'GkXfo59ChoEBQveBAULygQRC84EIQoKEd2VibUKHgQJChYECGFOAZ+8VSalmlirXsYMPQkBEiYREegAATYCBYVdBgWEWVK5rm66Z14EBc8WBAYOBAYaFVl9WUDjghrCBELqBEB9DtnWv54EAo6qBAACAcAEAnQEqEAAQAAzAziWgAnQBQAAA/uJGvxv9WvkyUzZQJvwAAAA=',
  'base64',
)

/** A person's phone with the app on it. */
export class Phone {
  /** The toasts that no test has asked for yet. */
  private toasts: string[] = []
  private hadCode = false
  /** Calls that no answer has come for yet, and parts of the app that are still being fetched. */
  private readonly calls = new Set<Request>()

  constructor(
    readonly page: Page,
    private readonly service: Service,
  ) {}

  /** From here on the phone remembers its toasts, and what it asks the service. */
  async watch() {
    this.page.on('request', (call) => {
      if (call.method() === 'POST' || call.url().includes('/assets/')) this.calls.add(call)
    })
    for (const end of ['requestfinished', 'requestfailed'] as const) {
      this.page.on(end as 'requestfinished', (call) => this.calls.delete(call))
    }
    await this.page.exposeFunction('toastShown', (text: string) => this.toasts.push(text))
    await this.page.addInitScript(watchToasts)
    await this.page.addInitScript(hurryShield)
    return this
  }

  /** The page in front; those under it are still there. */
  get front(): Locator {
    return this.page.locator('.page:not([inert])').last()
  }

  /**
   * Opens the app at a page, as a shared link does; without one, on the home tab. The page is there then, and may
   * have led on to another one over it.
   */
  async open(path = '/pages/index/index') {
    // The page that is there already must not be taken for the one that opens.
    await this.page.evaluate(() => {
      for (const page of document.querySelectorAll<HTMLElement>('.page')) {
        page.dataset.before = page.inert ? 'under' : 'front'
      }
    })
    const address = `${this.service.url}/#${path}`
    if (this.page.url() === address) await this.reload()
    else await this.page.goto(address)
    const hasCome = (path: string) =>
      [...document.querySelectorAll<HTMLElement>('.page')].some(
        ({ dataset: { page, before }, inert, classList }) =>
          page === path &&
          (!before || (!inert && (before === 'under' || classList.contains('tab')))),
      )
    const [name] = path.slice(1).split('?')
    await this.page.waitForFunction(hasCome, name!, { polling: 50, timeout: 40_000 })
  }

  /** Follows a link within the running app: its page opens over the one in front. */
  async follow(path: string) {
    await this.page.evaluate((hash) => (location.hash = hash), path)
  }

  /** Comes back to the app from another one. */
  async returnToApp() {
    await this.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  }

  /**
   * The browser has gone back from what has just closed over the page, if anything. A step back that comes in
   * between would be one with it.
   */
  private async closes() {
    const hasClosed = () =>
      !(history.state as string[] | null)?.includes('over') ||
      [...document.querySelectorAll('[role=dialog]')].some((popup) =>
        popup.checkVisibility({ visibilityProperty: true }),
      )
    // Not everything that can be open is a dialog.
    await this.page.waitForFunction(hasClosed, undefined, { timeout: 1000 }).catch(() => {})
  }

  /** Presses the phone's own button for it. */
  async goBack() {
    await this.closes()
    await this.page.goBack()
  }

  /** Starts the app anew. */
  async reload() {
    await this.closes()
    await this.page.reload()
  }

  /** Opens the page that shows all pieces at one of them. */
  async openPiece(name: string) {
    await this.page.goto(`${this.service.url}/pieces/#/pieces/index?show=${name}`)
    await expect(this.front.getByRole('region', { name })).toBeVisible()
  }

  /** Signs in as a user of the service, by phone number. */
  async signIn(phone = '13800000001') {
    const session = await this.service.operate('sessions', '登录', { phone })
    await this.page.addInitScript((token) => {
      // The web pages that the app shows in a frame have no storage.
      if (window !== top) return
      // Only at the first page load: signing out later must last.
      if (sessionStorage.getItem('signed-in')) return
      sessionStorage.setItem('signed-in', '1')
      localStorage.setItem('_TOKEN_', JSON.stringify(token))
    }, session!.token)
  }

  /** Taps a button that asks for files, and gives it some. */
  async give(button: string, files: PickedFile | PickedFile[]) {
    const asked = this.page.waitForEvent('filechooser')
    await this.front.getByRole('button', { name: button }).first().tap()
    await (await asked).setFiles(files)
  }

  /** Gives a picture to a field that cuts it, and waits until the service has it. */
  async giveCut(button: string) {
    const sent = this.page.waitForResponse('**/upfile/main')
    await this.give(button, await picture())
    await this.page.getByRole('button', { name: '确定' }).tap()
    await sent
  }

  /** Taps the switch of a form. */
  async turn(name: string) {
    await this.front.getByRole('switch', { name }).tap()
  }

  /** Reads the image of a captcha as soon as it is there, and types what it says. */
  async passCaptcha() {
    const captcha = this.front.getByRole('dialog', { name: '图片验证码' })
    await captcha.locator('img').waitFor()
    const read = (await this.service.desk('captchas')).at(-1)!.text
    await captcha.getByRole('textbox').fill(read)
    await captcha.getByRole('button', { name: '提交' }).tap()
  }

  /** Asks for an SMS code, passes the captcha, and gives the code that arrives. */
  async getSmsCode(): Promise<string> {
    // A number gets one code a minute.
    if (this.hadCode) await this.service.operate('clock', '快进', { hours: 1 / 60 })
    this.hadCode = true
    await this.tap(/获得验证码|重获验证码/)
    const sent = this.page.waitForResponse('**/user/safe/sendcode')
    await this.passCaptcha()
    await sent
    return (await this.service.desk('codes')).at(-1)!.text.split(': ')[1]!
  }

  /** Fills the fields of a form, found by their labels. */
  async fill(fields: Record<string, string>) {
    for (const [label, value] of Object.entries(fields)) {
      await this.front.getByLabel(label, { exact: true }).fill(value)
    }
  }

  /** Signs in on the page for it, as a person does. */
  async typeSignIn(account: string, password = 'zelvo123') {
    await this.isOn('pages/signin/login')
    await this.fill({ 账号: account, 密码: password })
    const agreement = this.front.getByRole('checkbox')
    if ((await agreement.getAttribute('aria-checked')) === 'false') await agreement.tap()
    await this.tap('登录')
  }

  async tap(text: string | RegExp) {
    await this.front
      .getByText(text, { exact: typeof text === 'string' })
      .last()
      .tap()
  }

  /** Everything that the app has asked for so far is answered. */
  async settles() {
    const looks = { message: 'calls without an answer', intervals: [20, 50, 100] }
    await expect.poll(() => this.calls.size, looks).toBe(0)
  }

  /** No call reaches the service any more, or none of some, until the function that this gives is called. */
  async loseService(calls = '**/*'): Promise<() => void> {
    await this.settles()
    let isLost = true
    // The route stays: of a call that is on its way while one goes nobody hears the end.
    await this.page.route(calls, (route) =>
      isLost && route.request().method() === 'POST' ? route.abort() : route.fallback(),
    )
    return () => void (isLost = false)
  }

  /** The service does what the next one of some calls asks for, and the phone never hears of it. */
  async loseAnswer(calls: string) {
    const lost = async (route: Route) => {
      await route.fetch()
      await route.abort()
    }
    await this.page.route(calls, lost, { times: 1 })
  }

  /** The next one of some calls is answered only once the function that this gives is called. */
  async holdAnswer(calls: string): Promise<() => void> {
    let answer = () => {}
    const held = new Promise<void>((resolve) => (answer = resolve))
    await this.page.route(calls, (route) => held.then(() => route.fallback()), { times: 1 })
    return () => answer()
  }

  /** Answers the payment provider of the phone: 完成, 取消 or 失败. */
  async pay(outcome: string) {
    await this.page.getByRole('dialog', { name: '支付宝' }).getByText(outcome).tap()
  }

  /** Pays what the checkout in front asks for, and returns to its project. */
  async payCheckout(sum = '¥') {
    await this.tap('确认支付')
    await expect(this.page.getByRole('dialog', { name: '支付宝' })).toContainText(sum)
    await this.pay('完成')
    await this.isOn('pages/paysuccess')
    await this.goBack()
    await this.isOn('pages/idols/detail')
  }

  /** Opens a panel of the filter, chooses there, and searches. */
  async filter(panel: string, ...choices: string[]) {
    const buttons = this.front.getByRole('button').locator('visible=true')
    await buttons.filter({ hasText: new RegExp(`^${panel}(：|$)`) }).tap()
    for (const choice of choices) await buttons.filter({ hasText: new RegExp(`^${choice}$`) }).tap()
    await buttons.filter({ hasText: '确定' }).tap()
  }

  /**
   * Sees a text, or has seen it: a toast counts also when it has gone, once. What still slides away under
   * another page counts no longer.
   */
  async sees(text: string | RegExp) {
    const here = this.page.locator(':not(.page[inert] *)')
    const visible = this.page.getByText(text).and(here).locator('visible=true').last()
    const hasSeen = () => {
      const found = this.toasts.findIndex((toast) =>
        typeof text === 'string' ? toast.includes(text) : text.test(toast),
      )
      return this.toasts.splice(0, found + 1).length > 0
    }
    const looks = { message: `sees ${text}`, intervals: [50, 100, 200] }
    await expect.poll(async () => hasSeen() || (await visible.isVisible()), looks).toBe(true)
  }

  /** Looks more often than an expectation, which then tells what is there instead. */
  private async comesTo(path: string) {
    const isThere = (path: string) =>
      [...document.querySelectorAll<HTMLElement>('.page:not([inert])')].at(-1)?.dataset.page ===
      path
    await this.page
      .waitForFunction(isThere, path, { polling: 50, timeout: 40_000 })
      .catch(() => undefined)
    await expect(this.front).toHaveAttribute('data-page', path, { timeout: 1000 })
  }

  /** What was said so far counts no more: the same may be said again. */
  forgetToasts() {
    this.toasts = []
  }

  /** The page in front is this one, and the browser has come there, too. */
  async isOn(path: string) {
    await this.comesTo(path)
    await this.page.waitForURL((url) => url.hash.startsWith(`#/${path}`))
  }

  /** What has just opened or closed takes no taps; whoever taps something by its text waits for that anyway. */
  private async lifts() {
    await this.page.locator('.shield').waitFor({ state: 'hidden' })
  }

  /** Taps whatever stands there. */
  async tapAt(x: number, y: number) {
    await this.lifts()
    await this.page.touchscreen.tap(x, y)
  }

  /** Rests a finger on something, and lifts it. */
  async hold(target: Locator) {
    await this.lifts()
    const { x, y } = (await target.boundingBox())!
    const touch = await this.page.context().newCDPSession(this.page)
    const touchPoints = [{ x: x + 10, y: y + 10 }]
    await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints })
    await this.page.waitForTimeout(600)
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  }

  /** Draws a finger over the screen, and lifts it when something else has happened. */
  async swipe(from: [number, number], to: [number, number], meanwhile?: () => Promise<unknown>) {
    await this.lifts()
    const touch = await this.page.context().newCDPSession(this.page)
    const at = (part: number) => ({
      x: from[0] + (to[0] - from[0]) * part,
      y: from[1] + (to[1] - from[1]) * part,
    })
    await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [at(0)] })
    for (const part of [0.25, 0.5, 0.75, 1]) {
      await touch.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [at(part)] })
    }
    await meanwhile?.()
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  }
}

/** Every test has a phone of its own and finds the service as it was at its start. */
export const test = base.extend<
  { anew: void; phone: Phone; meet: (number: string) => Promise<Phone> },
  { service: Service }
>({
  service: [
    async ({}, use) => {
      const service = new Service(await freePort())
      await service.start()
      await use(service)
      await service.stop()
    },
    { scope: 'worker' },
  ],
  anew: [
    async ({ service }, use) => {
      await service.operate('records', '恢复')
      await use()
    },
    { auto: true },
  ],
  phone: async ({ page, service }, use) => {
    await use(await new Phone(page, service).watch())
  },
  /** Somebody else, signed in on a phone of their own. */
  meet: async ({ browser, service }, use) => {
    const phones: Phone[] = []
    await use(async (number) => {
      const other = await new Phone(await browser.newPage(), service).watch()
      phones.push(other)
      await other.signIn(number)
      return other
    })
    // It would go on calling the service through all later tests.
    await Promise.all(phones.map(({ page }) => page.close()))
  },
})

export { expect }
