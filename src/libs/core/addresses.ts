/** Checks which external addresses the app trusts. */

const DOMAIN: string = import.meta.env.VITE_DOMAIN

function parse(address: string): URL | undefined {
  try {
    return new URL(address)
  } catch {
    return undefined
  }
}

const isLocal = ({ hostname }: URL) => hostname === 'localhost' || hostname === '127.0.0.1'

/** Whether an address may receive tokens and private data: it uses https or is on this device. */
export function isSafeAddress(address: string): boolean {
  const url = parse(address)
  return !!url && (url.protocol === 'https:' || (url.protocol === 'http:' && isLocal(url)))
}

/** Whether an address is a web page, not a script or a local file. */
export function isWebAddress(address: string): boolean {
  return /^https?:$/.test(parse(address)?.protocol ?? '')
}

/** Returns the host of an address. Other parts of the address can imitate a trusted host. */
export const hostOf = (address: string) => parse(address)?.host ?? ''

/** Whether a link leads to the service's web site: its domain or a subdomain. */
export function isServiceLink(address: string): boolean {
  const host = parse(address)?.hostname
  return isWebAddress(address) && (host === DOMAIN || !!host?.endsWith(`.${DOMAIN}`))
}
