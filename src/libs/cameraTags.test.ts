import exifr from 'exifr'
import sharp from 'sharp'
import { expect, test } from 'vitest'
import { readCameraTags, removePlace } from './cameraTags'

const plain = sharp({ create: { width: 30, height: 20, channels: 3, background: '#ffd300' } })
const xmp = `<x:xmpmeta xmlns:x="adobe:ns:meta/"><rdf:RDF xmlns:rdf="http://www.w3.org/1999/02/22-rdf-syntax-ns#"><rdf:Description rdf:about="" xmlns:exif="http://ns.adobe.com/exif/1.0/" exif:GPSLatitude="31,13.5N"/></rdf:RDF></x:xmpmeta>`
const photo = plain
  .clone()
  .withXmp(xmp)
  .withExif({
    IFD0: { Make: 'Canon', Model: 'EOS R5' },
    IFD2: { DateTimeOriginal: '2020:05:01 10:00:00', DateTimeDigitized: '2020:05:01 10:00:01' },
    IFD3: {
      GPSLatitudeRef: 'N',
      GPSLatitude: '31/1 13/1 30/1',
      GPSLongitudeRef: 'E',
      GPSLongitude: '121/1 0/1 0/1',
    },
  })

/** Returns the latitude from the camera tags, and the one from the XMP text. */
async function placesIn(bytes: Uint8Array) {
  const text = Buffer.from(bytes).toString('latin1')
  const place = await exifr.gps(bytes.subarray(text.search(/II\*\0|MM\0\*/)))
  return [place?.latitude, /GPSLatitude="(.*?)"/.exec(text)?.[1]]
}

test.each([
  ['jpeg', '31,13.5N', '00000000'],
  ['webp', '31,13.5N', '00000000'],
  // PNG files compress the XMP text.
  ['png', undefined, undefined],
] as const)('a %s keeps its camera tags except the location', async (kind, before, after) => {
  const bytes = new Uint8Array(await photo.clone()[kind]().toBuffer())
  const tags = {
    Make: 'Canon',
    Model: 'EOS R5',
    DateTimeOriginal: '2020:05:01 10:00:00',
    DateTimeDigitized: '2020:05:01 10:00:01',
  }
  expect(await readCameraTags(bytes)).toMatchObject(tags)

  expect(await placesIn(bytes)).toEqual([expect.closeTo(31.225), before])
  removePlace(bytes)
  expect(await placesIn(bytes)).toEqual([undefined, after])
  expect(await readCameraTags(bytes)).toMatchObject(tags)
  expect((await sharp(bytes).stats()).dominant).toBeTruthy()
})

test('a moving photo loses the location of its video, too', async () => {
  const film = Buffer.from('\xa9xyz\0\x12\x15\xc7+31.2304+121.4737/', 'latin1')
  const bytes = new Uint8Array(Buffer.concat([await photo.clone().jpeg().toBuffer(), film]))
  removePlace(bytes)
  expect(Buffer.from(bytes).toString('latin1')).toMatch(/\+00\.0000\+000\.0000\/$/)
})

test.each(['gif', 'webp'] as const)('a %s without a camera has no tags', async (kind) => {
  expect(await readCameraTags(await plain.clone()[kind]().toBuffer())).toBeNull()
})
