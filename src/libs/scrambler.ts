import { unzlibSync, zlibSync } from 'fflate'
import { ApiError } from './core/apiError'

/**
 * Wire format of request and response bodies: the length of the plain text in UTF-8 bytes, a "$", and a Base64 zlib
 * stream. In the stream, each byte at an even position is masked with the key.
 */

type Bytes = Uint8Array<ArrayBuffer>

const key = new TextEncoder().encode(import.meta.env.VITE_SCRAMBLER_KEY)

/** Masks or unmasks bytes. Every second byte uses the next character of the key. */
function mask(bytes: Bytes): Bytes {
  const masked = bytes.slice()
  for (let i = 0; i < masked.length; i += 2) masked[i]! ^= key[(i / 2) % key.length]!
  return masked
}

function toBase64(bytes: Bytes): string {
  // A function call takes a limited number of arguments, so the text is built in chunks.
  let text = ''
  for (let i = 0; i < bytes.length; i += 0x8000) {
    text += String.fromCharCode(...bytes.subarray(i, i + 0x8000))
  }
  return btoa(text)
}

/** Every response is decoded here, and a loop is many times as fast as `Uint8Array.from`. */
function fromBase64(text: string): Bytes {
  const letters = atob(text)
  const bytes = new Uint8Array(letters.length)
  for (let i = 0; i < letters.length; i++) bytes[i] = letters.charCodeAt(i)
  return bytes
}

function zlib(name: string, work: () => Uint8Array): Bytes {
  try {
    return work() as Bytes
  } catch (error) {
    throw new ApiError(503, `zlib ${name} error:${error instanceof Error ? error.message : error}!`)
  }
}

export const compress = (bytes: Bytes) => zlib('compress', () => zlibSync(bytes))
export const uncompress = (bytes: Bytes, out?: Bytes) =>
  zlib('uncompress', () => unzlibSync(bytes, { out }))

export function encrypt(text: string): string {
  const bytes = new TextEncoder().encode(text)
  return `${bytes.length}$${toBase64(mask(compress(bytes)))}`
}

const unreadable = (why: string) => new ApiError(503, `zlib uncompress error:${why}!`)

/**
 * Decodes a body of at most `longest` bytes. The output never exceeds the length that the body declares, whatever it
 * unpacks to.
 */
export function decrypt(scrambledBody: string, longest = Infinity): string {
  const [length = '', payload = ''] = scrambledBody.split('$')
  if (!/^\d+$/.test(length)) throw unreadable('body is not whole')
  if (Number(length) > longest) throw unreadable('body is too long')
  const masked = zlib('uncompress', () => mask(fromBase64(payload)))
  const plain = uncompress(masked, new Uint8Array(Number(length)))
  if (plain.length < Number(length)) throw unreadable('body is not whole')
  return new TextDecoder().decode(plain)
}
