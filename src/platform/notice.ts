import { watch } from 'vue'
import { topPage } from './pages'

/** Toasts. Only one is visible at a time: a new one replaces the last one, and the loading indicator. */
async function load() {
  const module = await import('vant/es/toast')
  await import('vant/es/toast/style/index')
  // Removes each toast after it has faded out. Otherwise Vant keeps every toast that was replaced.
  module.allowMultipleToast()
  return module
}

let toast: ReturnType<typeof load> | undefined

/** Loads the toast component in advance. Toasts must also appear without a connection. */
export const preloadToast = () =>
  (toast ??= load().catch((error) => {
    toast = undefined
    throw error
  }))

/** Height of the last tap. All heights here are fractions of the window height. */
let tapped = 0
/** The last text, its number among all toasts, and the time when it disappears. A tap ends its validity. */
let last = { message: '', number: 0, end: 0 }
addEventListener(
  'pointerdown',
  ({ clientY }) => {
    tapped = clientY / innerHeight
    last.end = 0
  },
  true,
)

/**
 * Possible heights of a toast, the preferred one first. The middle of a page that failed to load has the retry button.
 */
const places = { top: 0.2, middle: 0.5, bottom: 0.8 } as const
type Place = keyof typeof places

/** Returns the first place that covers neither the last tap nor the height `seen`. */
const freePlace = (seen: number) =>
  (Object.keys(places) as Place[]).find((place) =>
    [tapped, seen].every((height) => Math.abs(places[place] - height) > 0.1),
  )

interface TextOptions {
  /** Blocks taps while the toast is visible. */
  mask?: boolean
  duration?: number
  /** Height of another element that must stay visible. */
  seen?: number
}

/** Number of the latest toast. A task that ends must not close a newer toast than its own. */
let newest = 0

/** Screen readers announce a toast, but don't wait for a reaction. */
const SPOKEN = { role: 'status' }

export async function showText(
  message: string,
  { mask = false, duration = 2000, seen = 0 }: TextOptions = {},
) {
  // After a refusal the page reloads, and the service may refuse all its requests for the same reason.
  const isVisible = last.number === newest && performance.now() < last.end
  if (isVisible && message === last.message && !mask) return
  last = { message, number: ++newest, end: performance.now() + duration }
  const { closeToast, showToast } = await preloadToast()
  closeToast(true)
  showToast({
    ...SPOKEN,
    message,
    duration,
    position: freePlace(seen),
    forbidClick: mask,
    // A number that is split across two lines looks like a smaller one.
    wordBreak: 'break-word',
  })
}

/**
 * Shows a loading message and blocks taps while a task runs. It disappears when the task ends or when another page
 * comes to the front. A toast shown by the task stays.
 */
export async function whileLoading<Result>(
  message: string,
  work: () => Promise<Result>,
): Promise<Result> {
  const mine = ++newest
  void preloadToast().then(({ closeToast, showLoadingToast }) => {
    if (mine !== newest) return
    closeToast(true)
    showLoadingToast({ ...SPOKEN, message, duration: 0, forbidClick: true })
  })
  const end = () => {
    leave()
    if (mine !== newest) return
    newest++
    void preloadToast().then(({ closeToast }) => closeToast(true))
  }
  const leave = watch(topPage, end, { flush: 'sync' })
  try {
    return await work()
  } finally {
    end()
  }
}
