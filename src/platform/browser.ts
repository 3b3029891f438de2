/** Opens an address outside the app, without giving that page a hold on it. */
export function openBrowser(url: string) {
  open(url, '_blank', 'noopener,noreferrer')
}

/** Starts the app anew at the page in front. */
export function reloadApp() {
  location.reload()
}
