import { spawn, type ChildProcess } from 'node:child_process'
import { randomInt } from 'node:crypto'
import { createServer } from 'node:net'
import {
  test as base,
  expect,
  type Locator,
  type Page,
  type Request,
  type Route,
} from '@playwright/test'
import sharp from 'sharp'
import { actLikePeople } from './people'

/**
 * Finds a free port, because several checkouts may run their tests at the same time. The system gives higher ports to
 * outgoing connections, one of which could take the port while the service restarts.
 */
const freePort = () =>
  new Promise<number>((found) => {
    const port = randomInt(20_000, 32_000)
    const server = createServer()
      .once('error', () => found(freePort()))
      .listen(port, '127.0.0.1', () => server.close(() => found(port)))
  })

/** The local service of one test worker. Tests can stop and restart it, and use its operator page. */
export class Service {
  readonly url: string
  private process?: ChildProcess

  constructor(private readonly port: number) {
    this.url = `http://localhost:${port}`
  }

  async start() {
    this.process = spawn('node', ['scripts/serve.js'], {
      env: { ...process.env, PORT: String(this.port) },
      // The service stops when this channel closes, even if its worker has crashed.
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

  /** Presses a button on a desk of the operator page, and returns its result. */
  async operate(desk: string, action: string, fields: Record<string, unknown> = {}) {
    const response = await fetch(`${this.url}/operator/${desk}/${encodeURIComponent(action)}`, {
      method: 'POST',
      body: JSON.stringify(fields),
    })
    const { result } = (await response.json()) as { result?: Record<string, string> }
    expect(response.ok, `operator: ${desk}/${action}`).toBe(true)
    return result
  }

  /** Ignores and omits all fields that the contract does not have, until the records are reset. */
  async beStrict() {
    await this.operate('contract', '只用约定')
  }

  /** Refuses the requests to a path, or all of them, until the test calls the result. */
  async refuse(path = '') {
    await this.operate('busy', '拒绝', { path })
    return () => this.operate('busy', '恢复')
  }

  /** Ends the sign-ins of all users. */
  async endSessions() {
    for (const { id } of await this.desk('sessions')) {
      await this.operate('sessions', '下线', { id })
    }
  }

  /** Returns the current rows of a desk. */
  async desk(name: string): Promise<{ id: string | number; text: string }[]> {
    const desks = (await (await fetch(`${this.url}/operator/desks`)).json()) as {
      name: string
      rows: { id: string | number; text: string }[]
    }[]
    return desks.find((desk) => desk.name === name)!.rows
  }
}

/** Reports each toast as it appears. On a busy machine, it may be gone before the test looks for it. */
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
 * The app ignores taps for a moment after something has opened or closed. Users don't notice it, but tests are faster
 * with a shorter pause. Tests with animations keep the full length.
 */
function hurryShield() {
  if (!matchMedia('(prefers-reduced-motion: reduce)').matches) return
  const style = new CSSStyleSheet()
  style.replaceSync('.shield, .shielded::after { animation-delay: 0.03s !important }')
  document.adoptedStyleSheets.push(style)
}

/** The app then loads no pages in advance, which would take a quarter of the processor time of a short journey. */
function saveData() {
  Object.defineProperty(NetworkInformation.prototype, 'saveData', { get: () => true })
}

declare global {
  const NetworkInformation: { prototype: object }
  interface Window {
    toastShown(text: string): Promise<void>
  }
}

interface PickedFile {
  name: string
  mimeType: string
  buffer: Buffer
}

/** Returns a picture like a phone's camera takes it, with the location in its metadata. */
export async function picture(): Promise<PickedFile> {
  const photo = sharp({
    create: { width: 900, height: 600, channels: 3, background: '#ffd300' },
  }).withExif({ IFD3: { GPSLatitudeRef: 'N', GPSLatitude: '31/1 13/1 30/1' } })
  return { name: 'picture.png', mimeType: 'image/png', buffer: await photo.png().toBuffer() }
}

/** Typed text that looks like HTML. The app must show it as it is. */
export const TYPED = '尺码 S<M<L，<b>不议价</b> &lt;<br>包邮'

/** One second of video in as few bytes as possible. */
export const VIDEO = Buffer.from(
  'GkXfo59ChoEBQveBAULygQRC84EIQoKEd2VibUKHgQJChYECGFOAZ+8VSalmlirXsYMPQkBEiYREegAATYCBYVdBgWEWVK5rm66Z14EBc8WBAYOBAYaFVl9WUDjghrCBELqBEB9DtnWv54EAo6qBAACAcAEAnQEqEAAQAAzAziWgAnQBQAAA/uJGvxv9WvkyUzZQJvwAAAA=',
  'base64',
)

type Place = [x: number, y: number]

/** A user's phone with the app. */
export class Phone {
  /** Toasts that the test has not checked yet. */
  private toasts: string[] = []
  private hadCode = false
  /** Pending requests to the service and for the app's own files. */
  private readonly calls = new Set<Request>()

  constructor(
    readonly page: Page,
    private readonly service: Service,
  ) {}

  /** Starts to record toasts and pending requests. */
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
    await this.page.addInitScript(saveData)
    await actLikePeople(this.page)
    return this
  }

  /** The page in front. The pages below it stay in the document. */
  get front(): Locator {
    return this.page.locator('.page:not([inert])').last()
  }

  /**
   * Opens the app at a page, like a shared link. Without a path, it opens the home tab. The page may already have
   * opened another one on top.
   */
  async open(path = '/pages/index/index') {
    // Marks the existing pages, so that they aren't mistaken for the one that opens.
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

  /** Opens a page on top of the current one, like a link inside the app. */
  async follow(path: string) {
    await this.page.evaluate((hash) => (location.hash = hash), path)
  }

  /** Simulates the return to the app from another one. */
  async returnToApp() {
    await this.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  }

  /**
   * Waits until the browser history has caught up with a closed popup. Otherwise, a step back would be merged with that
   * one.
   */
  private async closes() {
    const hasClosed = () =>
      !(history.state as string[] | null)?.includes('over') ||
      [...document.querySelectorAll('[role=dialog]')].some((popup) =>
        popup.checkVisibility({ visibilityProperty: true }),
      )
    // Not every layer that can be open is a dialog, so a timeout is no error.
    await this.page.waitForFunction(hasClosed, undefined, { timeout: 1000 }).catch(() => {})
  }

  /** Presses the phone's back button. */
  async goBack() {
    await this.closes()
    await this.page.goBack()
  }

  /** Restarts the app. */
  async reload() {
    await this.closes()
    await this.page.reload()
  }

  /** Opens the showcase of shared components at one of them. */
  async openPiece(name: string) {
    await this.page.goto(`${this.service.url}/pieces/#/pieces/index?show=${name}`)
    await expect(this.front.getByRole('region', { name })).toBeVisible()
  }

  /** Signs in as the user with this phone number, without the sign-in page. */
  async signIn(phone = '13800000001') {
    const session = await this.service.operate('sessions', '登录', { phone })
    await this.page.addInitScript((token) => {
      // Skip web pages in iframes, which have no storage.
      if (window !== top) return
      // Only on the first page load. Otherwise, a reload would undo a later sign-out.
      if (sessionStorage.getItem('signed-in')) return
      sessionStorage.setItem('signed-in', '1')
      localStorage.setItem('_TOKEN_', JSON.stringify(token))
    }, session!.token)
  }

  /**
   * Returns the text on the clipboard. The app may read it only from now on. Otherwise it would open a link that an
   * earlier test has copied.
   */
  async readClipboard() {
    await this.page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
    return this.page.evaluate(() => navigator.clipboard.readText())
  }

  /** Taps a button that opens a file chooser, and picks the files. */
  async pickFiles(button: string, files: PickedFile | PickedFile[]) {
    const asked = this.page.waitForEvent('filechooser')
    await this.front.getByRole('button', { name: button }).first().tap()
    await (await asked).setFiles(files)
  }

  /** Picks a picture for a field that crops it, and waits for the upload. */
  async pickCroppedPicture(button: string) {
    const sent = this.page.waitForResponse('**/upfile/main')
    await this.pickFiles(button, await picture())
    await this.page.getByRole('button', { name: '确定' }).tap()
    await sent
  }

  /** Taps a switch in a form. */
  async toggleSwitch(name: string) {
    await this.front.getByRole('switch', { name }).tap()
  }

  /** Waits for the captcha, and enters its solution from the operator page. */
  async passCaptcha() {
    const captcha = this.front.getByRole('dialog', { name: '图片验证码' })
    await captcha.locator('img').waitFor()
    const read = (await this.service.desk('captchas')).at(-1)!.text
    await captcha.getByRole('textbox').fill(read)
    await captcha.getByRole('button', { name: '提交' }).tap()
  }

  /** Requests an SMS code, passes the captcha, and returns the code. */
  async getSmsCode(): Promise<string> {
    // The service sends one code per minute to a number.
    if (this.hadCode) await this.service.operate('clock', '快进', { hours: 1 / 60 })
    this.hadCode = true
    await this.tap(/获得验证码|重获验证码/)
    const sent = this.page.waitForResponse('**/user/safe/sendcode')
    await this.passCaptcha()
    await sent
    return (await this.service.desk('codes')).at(-1)!.text.split(': ')[1]!
  }

  /** Fills in form fields by their labels. */
  async fill(fields: Record<string, string>) {
    for (const [label, value] of Object.entries(fields)) {
      await this.front.getByLabel(label, { exact: true }).fill(value)
    }
  }

  /** Signs in on the sign-in page. */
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

  /** Waits until no request is pending, and the app has processed the responses. */
  async settles() {
    const hasSettled = async () => {
      if (this.calls.size) return false
      // A load may need several requests: the app sends the next one when it has read a response. This task runs after
      // that. Unlike an idle callback, it also runs while the test has stopped the clock.
      await this.page.evaluate(() => scheduler.postTask(() => {}, { priority: 'background' }))
      return !this.calls.size
    }
    const looks = { message: 'all calls have an answer', intervals: [20, 50, 100] }
    await expect.poll(hasSettled, looks).toBe(true)
  }

  /** Handles the next request that matches `calls`. */
  async interceptNext(calls: string, handle: (route: Route) => unknown) {
    let isNext = true
    // The route stays in place: when the last route of a page is removed, requests that are pending then never end.
    await this.page.route(calls, async (route) => {
      if (!isNext) return route.fallback()
      isNext = false
      await handle(route)
    })
  }

  /**
   * Handles all requests that match `calls` until the returned function is called. Before that, wait for the effect of
   * the last request: on a busy machine, it may not have been handled yet.
   */
  async intercept(calls: string | RegExp, handle: (route: Route) => unknown): Promise<() => void> {
    let isOn = true
    // The route stays in place, as in `interceptNext`.
    await this.page.route(calls, (route) => (isOn ? handle(route) : route.fallback()))
    return () => void (isOn = false)
  }

  /** Makes all requests fail, or those that match `calls`. The returned function restores the service. */
  async loseService(calls = '**/*'): Promise<() => void> {
    await this.settles()
    return this.intercept(calls, (route) =>
      route.request().method() === 'POST' ? route.abort() : route.fallback(),
    )
  }

  /** Loses the response to the next request that matches `calls`. The service still processes the request. */
  async loseAnswer(calls: string) {
    const lost = async (route: Route) => {
      // The service may have closed the connection that Playwright wants to reuse.
      await route.fetch({ maxRetries: 2 })
      await route.abort()
    }
    await this.interceptNext(calls, lost)
  }

  /** Delays the next request that matches `calls` until the returned function is called. */
  async holdAnswer(calls: string): Promise<() => void> {
    let answer = () => {}
    const held = new Promise<void>((resolve) => (answer = resolve))
    await this.interceptNext(calls, (route) => held.then(() => route.fallback()))
    return () => answer()
  }

  /** Closes the simulated payment provider with an outcome: 完成, 取消 or 失败. */
  async pay(outcome: string) {
    await this.page.getByRole('dialog', { name: '支付宝' }).getByText(outcome).tap()
  }

  /**
   * Pays at the open checkout, but the service doesn't hear of the payment, so its result stays unknown. Needs
   * `page.clock.install()`.
   */
  async payUnheard() {
    await this.page.route('**/phone/charge/*', (route) =>
      route.request().method() === 'POST' ? route.abort() : route.continue(),
    )
    await this.tap('立即支付')
    await this.pay('完成')
    await this.sees('支付结果确认中...')
    await expect(async () => {
      await this.page.clock.runFor(4000)
      await expect(this.front).toHaveAttribute('data-page', 'pages/paysuccess', { timeout: 200 })
    }).toPass()
  }

  /** Pays at the open checkout, and returns to the project. */
  async payCheckout(sum = '¥') {
    await this.tap('确认支付')
    await expect(this.page.getByRole('dialog', { name: '支付宝' })).toContainText(sum)
    await this.pay('完成')
    await this.isOn('pages/paysuccess')
    await this.goBack()
    await this.isOn('pages/idols/detail')
  }

  /** Opens a panel of the filter, selects the choices, and confirms. */
  async filter(panel: string, ...choices: string[]) {
    const buttons = this.front.getByRole('button').locator('visible=true')
    await buttons.filter({ hasText: new RegExp(`^${panel}(：|$)`) }).tap()
    for (const choice of choices) await buttons.filter({ hasText: new RegExp(`^${choice}$`) }).tap()
    await buttons.filter({ hasText: '确定' }).tap()
  }

  /**
   * Expects a text to be visible, or to have been shown in a toast. Each toast counts once. Text on a page that is
   * below another one doesn't count.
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

  /** Polls more often than `expect`, which then only reports the page that is open instead. */
  private async comesTo(path: string) {
    const isThere = (path: string) =>
      [...document.querySelectorAll<HTMLElement>('.page:not([inert])')].at(-1)?.dataset.page ===
      path
    await this.page
      .waitForFunction(isThere, path, { polling: 50, timeout: 40_000 })
      .catch(() => undefined)
    await expect(this.front).toHaveAttribute('data-page', path, { timeout: 1000 })
  }

  /** Forgets earlier toasts, so that `sees` waits for a new one with the same text. */
  forgetToasts() {
    this.toasts = []
  }

  /** Expects this page to be in front, and the browser's address to match. */
  async isOn(path: string) {
    await this.comesTo(path)
    await this.page.waitForURL((url) => url.hash.startsWith(`#/${path}`))
  }

  /**
   * Waits until the app accepts taps again after something has opened or closed. Taps on a locator wait by themselves.
   */
  private async lifts() {
    await this.page.locator('.shield').waitFor({ state: 'hidden' })
  }

  /** Taps a position on the screen. */
  async tapAt(x: number, y: number) {
    await this.lifts()
    await this.page.touchscreen.tap(x, y)
  }

  /**
   * Puts a finger on the start of each way, and moves all of them to the ends. They are lifted only after `meanwhile` has
   * finished.
   */
  private async moveFingers(ways: [from: Place, to: Place][], meanwhile?: () => Promise<unknown>) {
    await this.lifts()
    const screen = await this.page.context().newCDPSession(this.page)
    const touch = (type: 'touchStart' | 'touchMove', part: number) => {
      const touchPoints = ways.map(([[x, y], to], id) => {
        return { id, x: x + (to[0] - x) * part, y: y + (to[1] - y) * part }
      })
      return screen.send('Input.dispatchTouchEvent', { type, touchPoints })
    }
    await touch('touchStart', 0)
    for (const part of [0.25, 0.5, 0.75, 1]) await touch('touchMove', part)
    await meanwhile?.()
    await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  }

  /** Long-presses an element. */
  async hold(target: Locator) {
    await this.lifts()
    const { x, y } = (await target.boundingBox())!
    const place: Place = [x + 10, y + 10]
    await this.moveFingers([[place, place]], () => this.page.waitForTimeout(600))
  }

  /** Swipes over the screen. */
  async swipe(from: Place, to: Place, meanwhile?: () => Promise<unknown>) {
    await this.moveFingers([[from, to]], meanwhile)
  }

  /** Moves two fingers apart, around a position on the screen. */
  async pinch(x: number, y: number) {
    const left: Place = [x - 40, y]
    const right: Place = [x + 40, y]
    await this.moveFingers([
      [left, [x - 120, y]],
      [right, [x + 120, y]],
    ])
  }
}

async function runService({}, use: (service: Service) => Promise<void>) {
  const service = new Service(await freePort())
  await service.start()
  await use(service)
  await service.stop()
}

/** Each test gets its own phone, and a service with fresh records. */
export const test = base.extend<
  { anew: void; phone: Phone; phoneOf: (number: string, at?: Service) => Promise<Phone> },
  { service: Service; otherService: Service }
>({
  service: [runService, { scope: 'worker' }],
  /** A second service, for tests that compare two. The test has to reset its records. */
  otherService: [runService, { scope: 'worker' }],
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
  /** Opens a second phone on which the user with this phone number is signed in. */
  phoneOf: async ({ browser, service }, use) => {
    const phones: Phone[] = []
    await use(async (number, at = service) => {
      const other = await new Phone(await browser.newPage(), at).watch()
      phones.push(other)
      await other.signIn(number)
      return other
    })
    // An open phone would keep sending requests during later tests.
    await Promise.all(phones.map(({ page }) => page.close()))
  },
})

export { expect }
