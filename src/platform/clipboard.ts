import { getStorage, setStorage } from './storage'

declare module './storage' {
  interface Stored {
    /** Text that was last copied in the app. The app ignores it on the clipboard, even after a restart. */
    _COPIED_: string
  }
}

/**
 * Waits for the focus, because a browser only lets the focused window read the clipboard. A window gets the focus a
 * moment after it appears.
 */
function focused(): Promise<void> {
  return new Promise((resolve) => {
    if (document.hasFocus()) return resolve()
    addEventListener('focus', () => resolve(), { once: true })
    setTimeout(resolve, 1000)
  })
}

/** Whether the browser has asked the user for permission since the app was started. */
let hasAsked = false

/**
 * Returns the text on the clipboard, if it was copied outside the app. Returns an empty text if there is none or if the
 * app may not read it. The browser may ask the user for permission, so the app doesn't read the clipboard before their
 * first tap. If they don't answer, it doesn't ask again each time they return to the app.
 */
export async function readClipboard(): Promise<string> {
  try {
    await focused()
    const name = 'clipboard-read' as PermissionName
    const { state } = await navigator.permissions.query({ name })
    if (state !== 'granted') {
      if (hasAsked || !navigator.userActivation.hasBeenActive) return ''
      hasAsked = true
    }
    const text = await navigator.clipboard.readText()
    return text === getStorage('_COPIED_') ? '' : text
  } catch {
    return ''
  }
}

export async function writeClipboard(text: string): Promise<boolean> {
  setStorage('_COPIED_', text)
  try {
    await navigator.clipboard.writeText(text)
    return true
  } catch {
    return copySelected(text)
  }
}

/** Copies a text by selecting it. The clipboard API is not available over plain http. */
function copySelected(text: string): boolean {
  const focused = document.activeElement as HTMLElement | null
  const field = document.createElement('textarea')
  // The field briefly gets the focus. This must neither open the keyboard nor scroll the page.
  field.readOnly = true
  field.style.cssText = 'position: fixed; top: 0; opacity: 0'
  field.value = text
  document.body.append(field)
  field.select()
  const copied = document.execCommand('copy')
  field.remove()
  focused?.focus({ preventScroll: true })
  return copied
}
