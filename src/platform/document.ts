/**
 * Hands a file to whatever program of the phone opens such files. A browser puts it among its downloads,
 * from where the person opens it.
 */
export function openDocument(file: Blob, name: string) {
  const url = URL.createObjectURL(file)
  const link = document.createElement('a')
  link.href = url
  link.download = name
  link.click()
  // The browser reads the address after this.
  setTimeout(() => URL.revokeObjectURL(url), 60_000)
}
