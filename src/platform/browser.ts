/** Opens an address outside the app. The opened page has no access to the app's window. */
export function openBrowser(url: string) {
  open(url, '_blank', 'noopener,noreferrer')
}

/**
 * Reloads the app at the current page. Throws if the app can't be reached, because the browser would then show its own
 * error page instead.
 */
export async function reloadApp() {
  await fetch(location.pathname, { method: 'HEAD', cache: 'no-store' })
  location.reload()
}

const keptPictures: HTMLImageElement[] = []

/** Loads a font before it is first used. */
export const preloadFont = (name: string) => void document.fonts.load(`1em ${name}`)

/** Loads a picture that must also appear without a connection. */
export function preloadPicture(path: string) {
  const picture = new Image()
  picture.src = path
  keptPictures.push(picture)
}
