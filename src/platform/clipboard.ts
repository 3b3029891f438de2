/** A browser lends its clipboard to the window that has the focus, which comes a moment after it shows. */
function focused(): Promise<void> {
  return new Promise((resolve) => {
    if (document.hasFocus()) return resolve()
    addEventListener('focus', () => resolve(), { once: true })
    setTimeout(resolve, 1000)
  })
}

/**
 * The text on the clipboard, or nothing: when it holds none, and when the phone or its user does
 * not let the app read it. The browser asks its user first, so nobody is asked who has just come.
 */
export async function readClipboard(): Promise<string> {
  try {
    await focused()
    const name = 'clipboard-read' as PermissionName
    const { state } = await navigator.permissions.query({ name })
    if (state !== 'granted' && !navigator.userActivation.hasBeenActive) return ''
    return await navigator.clipboard.readText()
  } catch {
    return ''
  }
}

export async function writeClipboard(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text)
    return true
  } catch {
    return false
  }
}
