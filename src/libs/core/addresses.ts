/** Which outside addresses the app trusts, and with what. */

const DOMAIN: string = import.meta.env.VITE_DOMAIN

function parse(address: string): URL | undefined {
  try {
    return new URL(address)
  } catch {
    return undefined
  }
}

const isLocal = ({ hostname }: URL) => hostname === 'localhost' || hostname === '127.0.0.1'

/** Whether tokens and private data may go to an address: over https, or on this very machine. */
export function isSafeAddress(address: string): boolean {
  const url = parse(address)
  return !!url && (url.protocol === 'https:' || (url.protocol === 'http:' && isLocal(url)))
}

/** Whether an address is a web page, and not a script or a file of the phone. */
export function isWebAddress(address: string): boolean {
  return /^https?:$/.test(parse(address)?.protocol ?? '')
}

/** Whose a web page is, whatever else its address says before or behind. */
export const hostOf = (address: string) => parse(address)?.host ?? ''

/** Whether a link leads to the service's own web site: its domain or one below it. */
export function isServiceLink(address: string): boolean {
  const host = parse(address)?.hostname
  return isWebAddress(address) && (host === DOMAIN || !!host?.endsWith(`.${DOMAIN}`))
}
