import { nextTick, ref } from 'vue'
import { livePages, topPage, type Page } from './pages'
import { rememberPlace } from './scroll'

/** Fields in which the user has typed, by page. Nobody misses the text of a search. */
const typedIn = new WeakMap<Page, Set<HTMLInputElement>>()
function noteTyped({ target }: Event) {
  const page = topPage.value
  const field = target as HTMLInputElement
  if (!page || field.type === 'search') return
  typedIn.set(page, (typedIn.get(page) ?? new Set()).add(field))
}
addEventListener('input', noteTyped, true)

/**
 * Some password managers only dispatch `change` when they fill a field, but the app reads fields at `input`. The filled
 * text would not be sent, and would disappear when the field loses focus.
 */
function reportFilled({ target, isTrusted }: Event) {
  if (!isTrusted) target!.dispatchEvent(new Event('input', { bubbles: true }))
}
addEventListener('change', reportFilled, true)

/** Whether a field still has typed text. The page may keep the text of a field that it has removed. */
const hasText = ({ isConnected, value }: HTMLInputElement) => !isConnected || value !== ''

/** Whether the current page or one below it has text that the user has typed. */
export const hasTypedAnywhere = () =>
  [...livePages].some((page) => [...(typedIn.get(page) ?? [])].some(hasText))

/** Whether the focus is in a text field. */
export const isTyping = () => !!document.activeElement?.matches('input, textarea')

/**
 * Whether the keyboard is composing a character or, on Android, a word. It would lose it or write it twice if the field
 * changed meanwhile.
 */
export const composing = ref(false)
addEventListener('compositionstart', () => (composing.value = true))
// A field that disappears while it has the focus reports no `compositionend`, and not every browser reports `focusout`.
for (const end of ['compositionend', 'focusout', 'focusin'])
  addEventListener(end, () => (composing.value = false))

const hide = (event: Event) => event.stopImmediatePropagation()

/**
 * Completes the word that the keyboard is composing, by leaving the field for a moment. Call it before sending a text with
 * the Enter key. Taps do it by themselves.
 */
export async function completeWord() {
  const field = document.activeElement
  if (!composing.value || !(field instanceof HTMLElement)) return
  // The user stays in the field. Its component would otherwise check it now, or restore the text without this word.
  for (const type of ['blur', 'focus']) addEventListener(type, hide, true)
  field.blur()
  field.focus({ preventScroll: true })
  for (const type of ['blur', 'focus']) removeEventListener(type, hide, true)
  // A text that was sent before may have waited in the field for the end of the word.
  await nextTick()
}

/**
 * On iPhones, a tap on a button doesn't leave the field, and most fields report a word only when it is complete. This
 * happens before the click, so that its handler reads the whole text.
 */
function completeAtTap({ target }: Event) {
  if (target !== document.activeElement) void completeWord()
}
addEventListener('mouseup', completeAtTap, true)

/**
 * A tap elsewhere completes the word that the keyboard is composing, and the browser then scrolls back to its field. If
 * the user had scrolled on, the page would move under the finger, and the tap would be lost.
 */
function keepPlace({ target }: Event) {
  const field = document.activeElement
  if (!composing.value || !field || field === target) return
  const scrollBack = rememberPlace(field)
  addEventListener('compositionend', scrollBack, { once: true })
  // On iPhones, a tap on a button doesn't leave the field.
  const tapped = () => removeEventListener('compositionend', scrollBack)
  addEventListener('mouseup', tapped, { once: true, capture: true })
}
addEventListener('mousedown', keepPlace, true)

/**
 * Removes everything from a typed or copied phone number or code that isn't part of it: blanks, dashes and invisible
 * characters. Also converts full-width characters.
 */
export const plainNumber = (typed: string) =>
  typed.normalize('NFKC').replace(/[\s\p{P}\p{Cf}]/gu, '')

/**
 * Converts an amount with commas. A comma followed by exactly three digits separates thousands, any other one is a
 * decimal point.
 */
const plainSum = (typed: string) =>
  typed
    .normalize('NFKC')
    .replace(/,(?=\d{3}(?!\d))/g, '')
    .replace(/[,。]/g, '.')

/** Position of a comma that the field now shows as a point. The user may still type the third digit after it. */
const commas = new WeakMap<EventTarget, number>()
// A user who returns to the field has seen the decimal point and accepted it.
addEventListener('focusin', ({ target }) => void commas.delete(target!))

/** Corrects typed text before the field's own listeners read it. The caret stays behind the same digit. */
function correctTypedNumber(event: Event) {
  const field = event.target
  if (!(field instanceof HTMLInputElement) || (event as InputEvent).isComposing) return
  const isSum = field.matches('[inputmode="decimal"], [role="spinbutton"]')
  if (!isSum && !field.matches('[type="tel"]:not([inputmode])')) return
  const plain = isSum ? plainSum : plainNumber
  const { value, selectionEnd } = field
  const comma = commas.get(field) ?? -1
  const typed = value[comma] === '.' ? `${value.slice(0, comma)},${value.slice(comma + 1)}` : value
  commas.set(field, typed.search(/[,，]/))
  if (plain(typed) === value) return
  field.value = plain(typed)
  const caret = plain(typed.slice(0, selectionEnd ?? undefined)).length
  field.setSelectionRange(caret, caret)
}
addEventListener('input', correctTypedNumber, true)

/**
 * Completes an amount when the user has finished it: `.5` becomes `0.5`, and `1.` becomes `1`. Not earlier, because the
 * user may still be correcting the digits beside the point.
 */
function completeSum({ target }: Event) {
  const field = target as HTMLInputElement
  if (!field.matches('[inputmode="decimal"]')) return
  const sum = field.value.replace(/^\.(?=\d)/, '0.').replace(/[.-]$/, '')
  if (sum === field.value) return
  field.value = sum
  field.dispatchEvent(new Event('input', { bubbles: true }))
}
addEventListener('change', completeSum, true)

/**
 * A field that grows with its text collapses for a moment whenever it is measured. Its parent keeps its height
 * meanwhile, because the page would jump otherwise.
 */
function keepRoom({ target }: Event) {
  if (!(target instanceof HTMLTextAreaElement)) return
  const room = target.parentElement!
  room.style.minHeight = `${room.offsetHeight}px`
  requestAnimationFrame(() => (room.style.minHeight = ''))
}
for (const measured of ['focus', 'input', 'blur']) addEventListener(measured, keepRoom, true)

const pageInFront = (): ParentNode =>
  [...document.querySelectorAll('.page:not([inert])')].at(-1) ?? document
const popupsOver = (page: ParentNode) => [
  ...page.querySelectorAll('[role="dialog"]:not([aria-hidden])'),
]

/** Returns the part of the screen that the user can tap: the top popup or the current page. */
function inFront(): ParentNode {
  const page = pageInFront()
  return popupsOver(page).at(-1) ?? page
}

/**
 * Returns the element that contains the submitted form. A popup without fields only asks for confirmation, so the form
 * is on the page below it.
 */
export function formInFront(): ParentNode {
  const page = pageInFront()
  return popupsOver(page).find((popup) => popup.querySelector('input, textarea')) ?? page
}

function unmark(row: HTMLElement) {
  delete row.dataset.missing
  for (const field of [row, ...row.querySelectorAll('[aria-invalid]')]) field.ariaInvalid = null
}

/** Removes all error marks from the current form. A change in one field can correct the error of another. */
function unmarkFields() {
  inFront().querySelectorAll<HTMLElement>('[data-missing]').forEach(unmark)
}

/**
 * Marks the field with this `name` (or `data-name`, if it isn't a native field) as invalid, and scrolls to it. Returns
 * its vertical position as a fraction of the window height. The mark disappears when the user changes or taps the
 * field.
 */
export function markField(name: string): number | undefined {
  unmarkFields()
  const text = CSS.escape(name)
  const field = inFront().querySelector(`[name="${text}"], [data-name="${text}"]`)
  if (!field) return undefined
  const row = field.closest<HTMLElement>('.van-cell') ?? (field as HTMLElement)
  row.dataset.missing = ''
  if (field.matches('input, textarea')) field.ariaInvalid = 'true'
  for (const touched of ['input', 'click']) {
    row.addEventListener(touched, () => unmark(row), { once: true })
  }
  row.scrollIntoView({ block: 'center' })
  const { top, height } = row.getBoundingClientRect()
  return (top + height / 2) / innerHeight
}
