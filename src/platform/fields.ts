import { ref } from 'vue'
import { livePages, topPage, type Page } from './pages'

const typedOn = new WeakSet<Page>()
addEventListener('input', () => void (topPage.value && typedOn.add(topPage.value)), true)

/** Whether somebody has typed on the page in front. */
export const hasTyped = () => !!topPage.value && typedOn.has(topPage.value)

/** Whether a new start of the app would cost words, also on a page under the one in front. */
export const hasTypedAnywhere = () => [...livePages].some((page) => typedOn.has(page))

/** Somebody composes a character of several keys. What else comes into the field then is lost. */
export const composing = ref(false)
addEventListener('compositionstart', () => (composing.value = true))
addEventListener('compositionend', () => (composing.value = false))

/** A phone number, however it was typed or copied: without blanks, dashes, and the marks that phones add. */
export const plainNumber = (typed: string) => typed.replace(/[\s\p{P}\p{Cf}]/gu, '')

/** A sum: the comma of another keyboard is its point, unless the three digits behind it tell that it parts thousands. */
const plainSum = (typed: string) =>
  typed.replace(/[,，](?=\d{3}(?!\d))/g, '').replace(/[,，。]/g, '.')

/** Where the comma was that a field shows as a point: its third digit may be still to come. */
const commas = new WeakMap<EventTarget, number>()
// Whoever comes back to the field has read the point as one.
addEventListener('focusin', ({ target }) => void commas.delete(target!))

/** Puts right what is typed before the field takes it. The caret stays behind the same digit. */
function understand(event: Event) {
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
addEventListener('input', understand, true)

/**
 * A field that grows with its text is made small for a moment whenever it is measured. Its room stays as it was
 * until then: a page that was shorter even for that moment would jump away from under eyes and finger.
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

/** The part of the screen that can be tapped: the popup on top, or the page in front. */
function inFront(): ParentNode {
  const page = pageInFront()
  return popupsOver(page).at(-1) ?? page
}

/** Where the form stands that is sent now. A popup without a field only asks whether the one of the page is meant. */
export function formInFront(): ParentNode {
  const page = pageInFront()
  return popupsOver(page).find((popup) => popup.querySelector('input, textarea')) ?? page
}

function unmark(row: HTMLElement) {
  delete row.dataset.missing
  for (const field of [row, ...row.querySelectorAll('[aria-invalid]')]) field.ariaInvalid = null
}

/** Takes the marks off the form in front. What held it up may have been put right in another field. */
export function unmarkFields() {
  inFront().querySelectorAll<HTMLElement>('[data-missing]').forEach(unmark)
}

/**
 * Marks the field by that `name`, or `data-name` where it is none of the browser's, and scrolls to it. Gives
 * the height at which it stands then, as a part of the window. The mark goes once somebody touches the field.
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
