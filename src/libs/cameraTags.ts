/** Camera tags that the app shows, with their standard names and unchanged values. */
export interface CameraTags {
  Make?: string
  Model?: string
  /** Times have the form 2020:05:01 10:00:00. */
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

/** Names that exifr uses, where they differ from the standard ones. */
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

/** First bytes of a block of tags, in both byte orders. They are the same in every picture format. */
const BLOCK = /II\*\0\x08\0\0\0|MM\0\*\0\0\0\x08/g
/** XMP text that repeats the location. */
const WRITTEN_PLACE = /gpsl(?:at|ong)itude(?:="|>)([^"<]*)/gi
/** Tag that points to the location, and the size of a tag in bytes. */
const [PLACE, ENTRY] = [0x8825, 12]

/** Size of a value in bytes, by its type. */
const SIZES: Record<number, number> = { 3: 2, 4: 4, 5: 8, 9: 4, 10: 8 }

/** Decodes each byte as one character. */
const asText = (bytes: Uint8Array) => new TextDecoder('latin1').decode(bytes)

/** Returns the camera tags of a picture, or `null` if it names no camera. */
export async function readCameraTags(bytes: Uint8Array): Promise<CameraTags | null> {
  const start = asText(bytes).search(BLOCK)
  if (start < 0) return null
  const { default: exifr } = await import('exifr')
  const found = await exifr.parse(bytes.subarray(start), { reviveValues: false })
  const entries = SHOWN.map((name) => [name, found?.[READ_AS[name] ?? name]] as const)
  const tags: CameraTags = Object.fromEntries(entries.filter(([, value]) => value !== undefined))
  return tags.Make || tags.Model ? tags : null
}

/** Overwrites the location tags of a block, and their values, with zeros. */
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
    // Values of more than four bytes are stored outside their tag.
    if (size > 4) block.fill(0, at, at + size)
  }
  block.fill(0, table, table + 2 + tags.length * ENTRY)
}

/** Location in a video, such as +31.2304+121.4737+012.500/ */
const FILM_PLACE = /[+-]\d{2,6}(?:\.\d+)?[+-]\d{3,7}(?:\.\d+)?(?:[+-]\d+(?:\.\d+)?)?\//g

/** Overwrites the location in the index of a video with zeros. */
function emptyFilmPlace(bytes: Uint8Array, text = asText(bytes)) {
  for (const { index, 0: place } of text.matchAll(FILM_PLACE)) {
    bytes.set(new TextEncoder().encode(place.replace(/\d/g, '0')), index)
  }
}

/** Removes the location from a picture, because it is often the user's home. Everything else stays unchanged. */
export function removePlace(bytes: Uint8Array) {
  const text = asText(bytes)
  for (const { index } of text.matchAll(BLOCK)) {
    try {
      emptyPlace(bytes.subarray(index))
    } catch {
      // The picture is truncated, or these bytes were no block of tags.
    }
  }
  for (const { index, 0: all, 1: place } of text.matchAll(WRITTEN_PLACE)) {
    const end = index + all.length
    bytes.fill('0'.charCodeAt(0), end - place!.length, end)
  }
  // Phones append a short video to a moving photo.
  emptyFilmPlace(bytes, text)
}

/**
 * Returns a video without its location. Videos may be large, so only the index (`moov`) is read, which contains the
 * location.
 */
export async function filmWithoutPlace(film: Blob): Promise<Blob> {
  let start = 0
  while (start + 16 <= film.size) {
    const head = new DataView(await film.slice(start, start + 16).arrayBuffer())
    const short = head.getUint32(0)
    const size = short === 1 ? Number(head.getBigUint64(8)) : short
    const name = asText(new Uint8Array(head.buffer, 4, 4))
    // The last box may omit its size. Any other box this small means that the file is not an MP4.
    if (size < 8) return film
    const end = start + size
    if (name === 'moov') {
      const index = new Uint8Array(await film.slice(start, end).arrayBuffer())
      emptyFilmPlace(index)
      return new Blob([film.slice(0, start), index, film.slice(end)], { type: film.type })
    }
    start = end
  }
  return film
}
