import { getStorage, setStorage } from './storage'

declare module './storage' {
  interface Stored {
    /** What was copied in the app last. It is meant for another one, also after a restart. */
    _COPIED_: string
  }
}

/** A browser lends its clipboard to the window that has the focus, which comes a moment after it shows. */
function focused(): Promise<void> {
  return new Promise((resolve) => {
    if (document.hasFocus()) return resolve()
    addEventListener('focus', () => resolve(), { once: true })
    setTimeout(resolve, 1000)
  })
}

/**
 * The text that comes from elsewhere on the clipboard, or nothing: when it holds none, and when the phone or its
 * user does not let the app read it. The browser asks its user first, so nobody is asked who has just come.
 */
export async function readClipboard(): Promise<string> {
  try {
    await focused()
    const name = 'clipboard-read' as PermissionName
    const { state } = await navigator.permissions.query({ name })
    if (state !== 'granted' && !navigator.userActivation.hasBeenActive) return ''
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

/** Over plain http there is no clipboard to write to, but what is selected can still be copied. */
function copySelected(text: string): boolean {
  const focused = document.activeElement as HTMLElement | null
  const field = document.createElement('textarea')
  // It takes the focus for a moment: without a keyboard, and without moving the page.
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
