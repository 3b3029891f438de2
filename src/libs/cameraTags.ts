/** What the app shows of the tags in a picture, by their standard names and as they stand there. */
export interface CameraTags {
  Make?: string
  Model?: string
  /** Times as 2020:05:01 10:00:00. */
  DateTime?: string
  DateTimeOriginal?: string
  DateTimeDigitized?: string
  ExposureMode?: string
  ExposureBiasValue?: number
  FNumber?: number
  ShutterSpeedValue?: number
  FocalLength?: number
  FocalLengthIn35mmFilm?: number
  WhiteBalance?: string
  ColorSpace?: number | string
}

/** The names under which the reader gives them, where these are others. */
const READ_AS: Partial<Record<keyof CameraTags, string>> = {
  DateTime: 'ModifyDate',
  DateTimeDigitized: 'CreateDate',
  ExposureBiasValue: 'ExposureCompensation',
  FocalLengthIn35mmFilm: 'FocalLengthIn35mmFormat',
}
const SHOWN = [
  'Make',
  'Model',
  'DateTime',
  'DateTimeOriginal',
  'DateTimeDigitized',
  'ExposureMode',
  'ExposureBiasValue',
  'FNumber',
  'ShutterSpeedValue',
  'FocalLength',
  'FocalLengthIn35mmFilm',
  'WhiteBalance',
  'ColorSpace',
] as const satisfies (keyof CameraTags)[]

/** Pictures of every kind have their tags in a block that begins like this, in either order of bytes. */
const BLOCK = /II\*\0\x08\0\0\0|MM\0\*\0\0\0\x08/g
/** A second account of the place, as text. */
const WRITTEN_PLACE = /gpsl(?:at|ong)itude(?:="|>)([^"<]*)/gi
/** The tag that leads to the place, and how many bytes a tag takes. */
const [PLACE, ENTRY] = [0x8825, 12]

/** How many bytes a value takes, by its type. */
const SIZES: Record<number, number> = { 3: 2, 4: 4, 5: 8, 9: 4, 10: 8 }

/** One character for each byte. */
const asText = (bytes: Uint8Array) => new TextDecoder('latin1').decode(bytes)

/** The tags of a picture's camera; nothing when no camera has made it. */
export async function readCameraTags(bytes: Uint8Array): Promise<CameraTags | null> {
  const start = asText(bytes).search(BLOCK)
  if (start < 0) return null
  const { default: exifr } = await import('exifr')
  const found = await exifr.parse(bytes.subarray(start), { reviveValues: false })
  const entries = SHOWN.map((name) => [name, found?.[READ_AS[name] ?? name]] as const)
  const tags: CameraTags = Object.fromEntries(entries.filter(([, value]) => value !== undefined))
  return tags.Make || tags.Model ? tags : null
}

/** Empties the tags about the place in a block of them, and what belongs to them. */
function emptyPlace(block: Uint8Array) {
  const view = new DataView(block.buffer, block.byteOffset, block.length)
  const isLittle = block[0] === 'I'.charCodeAt(0)
  const tagsAt = (table: number) =>
    Array.from({ length: view.getUint16(table, isLittle) }, (_, tag) => table + 2 + tag * ENTRY)
  const place = tagsAt(8).find((tag) => view.getUint16(tag, isLittle) === PLACE)
  if (place === undefined) return
  const table = view.getUint32(place + 8, isLittle)
  const tags = tagsAt(table)
  for (const tag of tags) {
    const size = (SIZES[view.getUint16(tag + 2, isLittle)] ?? 1) * view.getUint32(tag + 4, isLittle)
    const at = view.getUint32(tag + 8, isLittle)
    // What does not fit into its tag lies elsewhere.
    if (size > 4) block.fill(0, at, at + size)
  }
  block.fill(0, table, table + 2 + tags.length * ENTRY)
}

/** Takes out of a picture where it was made, which is often somebody's home. All else stays as it is. */
export function removePlace(bytes: Uint8Array) {
  const text = asText(bytes)
  for (const { index } of text.matchAll(BLOCK)) {
    try {
      emptyPlace(bytes.subarray(index))
    } catch {
      // The picture is cut off, or this was no block of tags.
    }
  }
  for (const { index, 0: all, 1: place } of text.matchAll(WRITTEN_PLACE)) {
    const end = index + all.length
    bytes.fill('0'.charCodeAt(0), end - place!.length, end)
  }
}

/** How films write it: +31.2304+121.4737+012.500/ */
const FILM_PLACE = /[+-]\d{2,6}(?:\.\d+)?[+-]\d{3,7}(?:\.\d+)?(?:[+-]\d+(?:\.\d+)?)?\//g

/** A film without the place where it was made. Only its index is read, where the place stands: a film may be large. */
export async function filmWithoutPlace(film: Blob): Promise<Blob> {
  let start = 0
  while (start + 16 <= film.size) {
    const head = new DataView(await film.slice(start, start + 16).arrayBuffer())
    const short = head.getUint32(0)
    const size = short === 1 ? Number(head.getBigUint64(8)) : short
    const name = asText(new Uint8Array(head.buffer, 4, 4))
    // The last part may leave its size out; anything else this small is no film of this kind.
    if (size < 8) return film
    const end = start + size
    if (name === 'moov') {
      const index = new Uint8Array(await film.slice(start, end).arrayBuffer())
      for (const { index: at, 0: place } of asText(index).matchAll(FILM_PLACE)) {
        index.set(new TextEncoder().encode(place.replace(/\d/g, '0')), at)
      }
      return new Blob([film.slice(0, start), index, film.slice(end)], { type: film.type })
    }
    start = end
  }
  return film
}
