import {
  BufferTarget,
  EncodedPacket,
  EncodedVideoPacketSource,
  Output,
  WebMOutputFormat,
} from 'mediabunny'
import { createHash } from 'node:crypto'
import { mkdir, readFile, rename, writeFile } from 'node:fs/promises'
import sharp from 'sharp'
import { artwork, type Artwork, type Palette, type View } from '../../art/artwork'
import { plain } from '../../art/kinds'

/** Pictures, recordings and clips of the sample data are created on the first request. */

const RATE = 8000
const SCALE = [262, 294, 330, 392, 440]

/** Returns a tune of this length. Each name has a different one. */
function tune(name: string, seconds: number): Uint8Array<ArrayBuffer> {
  const samples = RATE * seconds
  const bytes = Buffer.alloc(44 + samples * 2)
  bytes.write('RIFF')
  bytes.writeUInt32LE(36 + samples * 2, 4)
  bytes.write('WAVEfmt ', 8)
  bytes.writeUInt32LE(16, 16)
  bytes.writeUInt16LE(1, 20)
  bytes.writeUInt16LE(1, 22)
  bytes.writeUInt32LE(RATE, 24)
  bytes.writeUInt32LE(RATE * 2, 28)
  bytes.writeUInt16LE(2, 32)
  bytes.writeUInt16LE(16, 34)
  bytes.write('data', 36)
  bytes.writeUInt32LE(samples * 2, 40)
  for (let index = 0; index < samples; index++) {
    const time = index / RATE
    const note = Math.floor(time * 2)
    const tone = SCALE[(name.charCodeAt(note % name.length) + note) % SCALE.length]!
    const fading = 1 - ((time * 2) % 1)
    const height = Math.sin(2 * Math.PI * tone * time) * fading * 0.3
    bytes.writeInt16LE(Math.round(height * 32767), 44 + index * 2)
  }
  return new Uint8Array(bytes)
}

const DRAWINGS = 'node_modules/.cache/drawings'

/**
 * Renders a drawing as WebP. This is the slowest work of the service, so the result is cached on disk for all services
 * that run in this folder.
 */
async function draw(svg: string, { quality = 80, flat = false } = {}): Promise<Buffer> {
  const name = createHash('sha256')
    .update(JSON.stringify([svg, quality, flat]))
    .digest('hex')
  const path = `${DRAWINGS}/${name}.webp`
  const kept = await readFile(path).catch(() => undefined)
  if (kept) return kept
  const drawing = sharp(Buffer.from(svg))
  const webp = await (flat ? drawing.flatten() : drawing).webp({ quality }).toBuffer()
  // The file is renamed when it is complete, so that another service never reads half of it.
  const begun = `${path}-${crypto.randomUUID()}`
  await mkdir(DRAWINGS, { recursive: true })
  await writeFile(begun, webp)
  await rename(begun, path)
  return webp
}

const FRAMES = 5

/** Creates a clip that zooms in on a picture. A lossy WebP contains a VP8 frame, which becomes a frame of the clip. */
async function clip(emoji: string, seconds: number): Promise<Uint8Array<ArrayBuffer>> {
  const target = new BufferTarget()
  const output = new Output({ format: new WebMOutputFormat(), target })
  const source = new EncodedVideoPacketSource('vp8')
  output.addVideoTrack(source, { frameRate: FRAMES })
  await output.start()
  for (let frame = 0; frame < FRAMES * seconds; frame++) {
    const scale = 0.4 + (0.4 * frame) / (FRAMES * seconds)
    const svg = artwork({ emoji, width: 640, height: 360, scale })
    const webp = await draw(svg, { quality: 50, flat: true })
    const data = new Uint8Array(webp.subarray(20, 20 + webp.readUInt32LE(16)))
    const packet = new EncodedPacket(data, 'key', frame / FRAMES, 1 / FRAMES)
    const size = { codec: 'vp8', codedWidth: 640, codedHeight: 360 }
    await source.add(packet, { decoderConfig: size })
  }
  await output.finalize()
  return new Uint8Array(target.buffer!)
}

const made = new Map<string, Promise<Uint8Array<ArrayBuffer>>>()

/** Caches created files by name. */
function once(name: string, make: () => Promise<Uint8Array<ArrayBuffer>>) {
  const known = made.get(name) ?? make()
  made.set(name, known)
  known.catch(() => made.delete(name))
  return known
}

type Drawing = Artwork & { width: number; height: number }

/** Parses the address of a sample picture. Each side has at most 1999 pixels. */
export function artworkAt(path: string): Drawing {
  const [, emoji = '', width, height, palette, view] =
    /\/art\/([\w-]+)\/(1?\d{2,3})x(1?\d{2,3})-?(\w*)(?:-(near|many))?\./.exec(path) ?? []
  const colors = palette ? { palette: palette as Palette } : {}
  const taken = { view: view as View | undefined }
  return { emoji, width: Number(width), height: Number(height), ...colors, ...taken }
}

/** Returns a sample picture as WebP. With `bare` it is the emoji alone. */
export const samplePicture = (drawing: Drawing & { bare?: boolean }) =>
  once(JSON.stringify(drawing), async () => {
    const svg = drawing.bare ? plain(drawing.emoji, drawing.width)() : artwork(drawing)
    return new Uint8Array(await draw(svg))
  })

/** Returns the address of a sample recording. */
export const tuneAt = (name: string, seconds: number) => `/upfile/sample/${name}-${seconds}.wav`
/** Returns the address of a sample clip that shows an emoji. */
export const clipAt = (emoji: string, seconds = 4) => `/upfile/sample/${emoji}-${seconds}.webm`

export const TYPES: Record<string, string> = { wav: 'audio/wav', webm: 'video/webm' }

/** Returns the file of a sample recording or clip, or nothing for any other name. */
export function sampleMedia(name: string): Promise<Uint8Array<ArrayBuffer>> | undefined {
  const [, what = '', length = '', kind = ''] = /^([\w-]+)-(\d{1,2})\.(wav|webm)$/.exec(name) ?? []
  if (!kind || Number(length) > 20) return undefined
  return once(name, async () =>
    kind === 'wav' ? tune(what, Number(length)) : clip(what, Number(length)),
  )
}
