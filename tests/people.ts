import type { CDPSession, Locator, Page } from '@playwright/test'

/** Lets fingers tremble: each touch also moves by two pixels, which Playwright's taps don't. */
function tremble() {
  addEventListener('touchstart', ({ target, touches }) => {
    const moved = Array.from(touches, ({ identifier, target, clientX, clientY }) => {
      return new Touch({ identifier, target, clientX: clientX + 2, clientY: clientY + 2 })
    })
    const { clientX, clientY } = moved.at(-1)!
    const event = { bubbles: true, cancelable: true, clientX, clientY }
    const isPrimary = moved.length === 1
    target!.dispatchEvent(new PointerEvent('pointermove', { ...event, isPrimary }))
    const fingers = { touches: moved, targetTouches: moved, changedTouches: moved }
    target!.dispatchEvent(new TouchEvent('touchmove', { ...event, ...fingers }))
  })
}

/** Remembers the word that the keyboard is composing. */
function followWords() {
  addEventListener('compositionupdate', ({ data }) => (window.composed = data))
  addEventListener('compositionend', () => (window.composed = ''))
}

/** Returns that word. If the app has emptied the field, the composition is over, and no event reports it. */
function composedWord() {
  const field = document.activeElement as HTMLInputElement | null
  return field?.value && window.composed
}

declare global {
  interface Window {
    composed?: string
  }
}

/** Confirms the word that the keyboard is composing, as its Enter key does. */
async function confirmWord(page: Page) {
  const word = await page.evaluate(composedWord)
  if (word) await page.keyboard.insertText(word)
}

const WORDS = /^(text|textarea|search)$/
const DIGITS = /^(tel|numeric|decimal)$/

const keyboards = new WeakMap<Page, CDPSession>()

/** Replaces `fill` and `press` of all locators. Pages without a phone's keyboard keep Playwright's. */
function replaceKeys(locator: Locator) {
  const { fill, press } = locator

  locator.fill = async function (text, options) {
    const keyboard = keyboards.get(this.page())
    if (!keyboard) return fill.call(this, text, options)
    const kind = await this.evaluate(({ inputMode, type }: HTMLInputElement) => inputMode || type)
    await confirmWord(this.page())
    if (text && DIGITS.test(kind)) {
      await this.selectText(options)
      return this.pressSequentially(text)
    }
    const word = WORDS.test(kind) ? /\S*$/.exec(text)![0] : ''
    await fill.call(this, text.slice(0, text.length - word.length), options)
    const caret = { selectionStart: word.length, selectionEnd: word.length }
    if (word) await keyboard.send('Input.imeSetComposition', { text: word, ...caret })
  }

  locator.press = async function (key, options) {
    if (keyboards.has(this.page())) await confirmWord(this.page())
    return press.call(this, key, options)
  }
}

let isReplaced = false

/**
 * Lets journeys tap and type like people on phones. `fill` types the digits of a number one by one. The last word of a
 * text stays in composition until the next tap or key, as on Android.
 */
export async function actLikePeople(page: Page) {
  await page.addInitScript(tremble)
  await page.addInitScript(followWords)
  keyboards.set(page, await page.context().newCDPSession(page))
  if (!isReplaced) replaceKeys(Object.getPrototypeOf(page.locator('body')) as Locator)
  isReplaced = true
}
