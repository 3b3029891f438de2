/**
 * The text on the clipboard, or nothing: when it holds none, and when the phone or its user does
 * not let the app read it. The browser asks its user first, so nobody is asked who has just come.
 */
export async function readClipboard(): Promise<string> {
  try {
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
