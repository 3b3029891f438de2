import { watch } from 'vue'
import { topPage } from './pages'

/**
 * The short texts over a page. Only one stands at a time: a new one takes the place of the last,
 * and of the loading text.
 */
async function load() {
  const module = await import('vant/es/toast')
  await import('vant/es/toast/style/index')
  // Each is let go once it has faded. Of one text at a time Vant keeps every one that had to make room.
  module.allowMultipleToast()
  return module
}

let toast: ReturnType<typeof load> | undefined

/** Fetches what the texts are made of: they must show also when the network has gone. */
export const prepareTexts = () =>
  (toast ??= load().catch((error) => {
    toast = undefined
    throw error
  }))

/** Height of the last tap. Heights are parts of the window. */
let tapped = 0
addEventListener('pointerdown', ({ clientY }) => (tapped = clientY / innerHeight), true)

/**
 * Where a text can stand, and at which height. In the middle of a page that could not load is the button
 * that tries again.
 */
const places = { top: 0.2, middle: 0.5, bottom: 0.8 } as const
type Place = keyof typeof places

/** The first place at which it covers neither what was pressed nor what else has to be seen. */
const freePlace = (seen: number) =>
  (Object.keys(places) as Place[]).find((place) =>
    [tapped, seen].every((height) => Math.abs(places[place] - height) > 0.1),
  )

interface TextOptions {
  icon?: string
  /** Nothing can be tapped while it stands. */
  mask?: boolean
  duration?: number
  /** Height of something else that must not be covered. */
  seen?: number
}

/** Counts the texts: one that has taken the place of another must not go with it. */
let newest = 0

/** A text that comes and goes is read out; nothing waits for an answer in it. */
const SPOKEN = { role: 'status' }

export async function showText(
  message: string,
  { icon = '', mask = false, duration = 2000, seen = 0 }: TextOptions = {},
) {
  newest++
  const { closeToast, showToast } = await prepareTexts()
  closeToast(true)
  showToast({
    ...SPOKEN,
    message,
    duration,
    position: freePlace(seen),
    forbidClick: mask,
    icon: icon === 'none' ? '' : icon,
  })
}

/**
 * Says what the person waits for while a work runs; nothing can be tapped meanwhile. It ends with the work, or
 * with the page it stands over. What the work says stays.
 */
export async function whileLoading<Result>(
  message: string,
  work: () => Promise<Result>,
): Promise<Result> {
  const mine = ++newest
  void prepareTexts().then(({ closeToast, showLoadingToast }) => {
    if (mine !== newest) return
    closeToast(true)
    showLoadingToast({ ...SPOKEN, message, duration: 0, forbidClick: true })
  })
  const end = () => {
    leave()
    if (mine !== newest) return
    newest++
    void prepareTexts().then(({ closeToast }) => closeToast(true))
  }
  const leave = watch(topPage, end, { flush: 'sync' })
  try {
    return await work()
  } finally {
    end()
  }
}
