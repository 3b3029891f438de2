/** Opens an address outside the app, without giving that page a hold on it. */
export function openBrowser(url: string) {
  open(url, '_blank', 'noopener,noreferrer')
}

/**
 * Starts the app anew at the page in front. It fails when the app cannot be reached: the browser would
 * put a page of its own in the place of the app.
 */
export async function reloadApp() {
  await fetch(location.pathname, { method: 'HEAD', cache: 'no-store' })
  location.reload()
}

const keptPictures: HTMLImageElement[] = []

/** Fetches a font of the styles before its first letter shows. */
export const preloadFont = (name: string) => void document.fonts.load(`1em ${name}`)

/** Fetches a picture for the time when nothing can be fetched any more. */
export function preloadPicture(path: string) {
  const picture = new Image()
  picture.src = path
  keptPictures.push(picture)
}
