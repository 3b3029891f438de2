import { Hono, type Context } from 'hono'
import { banner, sample, type Picture } from '../../art/kinds'
import { ledgerIntro } from '../../art/ledgerIntro'
import { creditSteps } from '../../art/proofs'
import { svg } from '../../art/shapes'
import { SIGNED_OUT, entryOf, text } from './area'
import { atMost, readable } from './bodies'
import { db, nextId, userOf } from './db'
import { artworkAt, sampleMedia, samplePicture, TYPES } from './sampleMedia'
import { asHtml } from './webPage'

/** Accepted types with their file extensions. Other types could run scripts in a browser. */
const KINDS: Record<string, string> = {
  'image/jpeg': 'jpg',
  'image/jpg': 'jpg',
  'image/png': 'png',
  'image/gif': 'gif',
  'image/webp': 'webp',
  'video/mp4': 'mp4',
  'video/quicktime': 'mov',
  'video/webm': 'webm',
}
const LARGEST = 50 * 1024 * 1024

function store(type: string, bytes: Uint8Array<ArrayBuffer>, appdir: unknown): string | undefined {
  const ending = entryOf(KINDS, type)
  if (!ending || !bytes.length || bytes.length > LARGEST) return undefined
  const folder = /^\w+$/.exec(text(appdir))?.[0] ?? 'temp'
  // Uploads include pictures of ID cards, so nobody must be able to guess a path.
  const path = `/upfile/${folder}/${crypto.randomUUID()}.${ending}`
  db.files.set(path, { type, bytes })
  return path
}

/** Pictures that staff have placed in texts, by file name. */
const editorPictures: Record<string, Picture | undefined> = {
  ...Object.fromEntries(
    creditSteps.map((picture, index) => [`zhima-step${index + 1}.png`, picture]),
  ),
  'ledger-intro.png': ledgerIntro,
  'oldpay-banner.png': banner('peach', ['teddy-bear', 'optical-disk', 'open-book'], 320),
  'oldpay-share.png': sample('wrapped-gift', 'peach'),
}

const refused = { code: 400, msg: '文件格式不支持或文件太大' }

/** Handles a multipart upload. The response has the path in the given field. */
const receive = (field: 'image' | 'media') => async (context: Context) => {
  const form = await readable(() => context.req.parseBody())
  const file = form.upfile
  if (!(file instanceof File)) return context.json(refused)
  const bytes = new Uint8Array(await file.arrayBuffer())
  const path = store(file.type, bytes, form.appdir)
  if (!path) return context.json(refused)
  const serialno = `${Date.now()}${nextId('serial', 100)}`
  return context.json({ code: 0, [field]: { thumb: path, thumbnail: path, serialno } })
}

/** Draws the headline and the second line of an advert: on the left of a wide picture, at the top of a tall one. */
function words(title: string, line: string, width: number, height: number): string {
  const tall = height > width
  const x = tall ? width / 2 : width * 0.07
  const y = tall ? height * 0.16 : height * 0.46
  const size = tall ? width * 0.1 : height * 0.18
  // A minimum size keeps the second line readable on low banners.
  const small = Math.max(size * 0.48, width * 0.03)
  const style = `font-family="system-ui,PingFang SC,Noto Sans CJK SC,sans-serif" text-anchor="${tall ? 'middle' : 'start'}"`
  return (
    `<text x="${x}" y="${y}" ${style} font-size="${size}" font-weight="700" fill="#26262b">${asHtml(title)}</text>` +
    `<text x="${x}" y="${y + size * 0.4 + small * 1.15}" ${style} font-size="${small}" fill="#4d4036">${asHtml(line)}</text>`
  )
}

const KEPT = { 'Cache-Control': 'max-age=86400' }

const drawing = (context: Context, picture: string) =>
  context.body(picture, 200, {
    'Content-Type': 'image/svg+xml',
    'Content-Security-Policy': "default-src 'none'; img-src data:; style-src 'unsafe-inline'",
    ...KEPT,
  })

/** Draws a title as a picture. It is grey when another title is selected. */
const lettering = (title: string, grey: boolean) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${title.length * 40} 48">` +
  `<text y="38" font-family="system-ui,PingFang SC,Noto Sans CJK SC,sans-serif" font-size="38" font-weight="700" fill="${grey ? '#6b6b76' : '#26262b'}">${asHtml(title)}</text></svg>`

/** Sends a file or the requested range of it. Players need ranges to seek, and some don't play without them. */
function sendFile(
  context: Context,
  { type, bytes }: { type: string; bytes: Uint8Array<ArrayBuffer> },
) {
  const headers = {
    'Content-Type': type,
    'X-Content-Type-Options': 'nosniff',
    'Accept-Ranges': 'bytes',
  }
  const [, from = '', to = ''] = /^bytes=(\d*)-(\d*)$/.exec(context.req.header('Range') ?? '') ?? []
  if (!from && !to) return context.body(bytes, 200, headers)
  const start = from ? Number(from) : Math.max(bytes.length - Number(to), 0)
  const end = from && to ? Math.min(Number(to), bytes.length - 1) : bytes.length - 1
  const all = { 'Content-Range': `bytes */${bytes.length}` }
  if (start > end) return context.body(null, 416, all)
  return context.body(bytes.slice(start, end + 1), 206, {
    ...headers,
    'Content-Range': `bytes ${start}-${end}/${bytes.length}`,
  })
}

export const uploads = new Hono()
  // Base64 makes a file a third larger, and the other form fields need some space, too.
  .post('/upfile/*', atMost(LARGEST * 1.4))
  .post('/upfile/*', async ({ req, json }, next) => {
    const token = req.header('SIGNATURE')
    if (token && userOf(token)) return next()
    const msg = token ? '登录已失效,请重新登录' : '请先登录账号!!!'
    return json({ code: SIGNED_OUT, msg })
  })
  .post('/upfile/main', receive('image'))
  .post('/upfile/media', receive('media'))
  .post('/upfile/stream', async ({ req, json }) => {
    const { data, appdir } = await readable(() => req.json<Record<string, unknown>>())
    const [, type = 'image/jpeg', base64 = ''] =
      /^(?:data:([\w/+-]+);base64,)?(.*)$/s.exec(text(data)) ?? []
    const path = store(type, new Uint8Array(Buffer.from(base64, 'base64')), appdir)
    return json(path ? { code: 0, image: { thumb: path } } : refused)
  })
  .get('/upfile/title/:title{.+\\.svg}', (context) => {
    const { req } = context
    const isGrey = req.query('grey') !== undefined
    return drawing(context, lettering(req.param('title').slice(0, -4), isGrey))
  })
  .get('/upfile/art/*', async (context) => {
    const { title, line = '', bare } = context.req.query()
    const asked = artworkAt(context.req.path)
    const { width, height } = asked
    const layout = title && width > height ? { scale: 0.7, at: 0.82 } : {}
    const drawn = { ...asked, ...layout, bare: bare !== undefined }
    const picture = await samplePicture(drawn).catch(() => undefined)
    if (!picture) return context.notFound()
    if (!title) return context.body(picture, 200, { 'Content-Type': 'image/webp', ...KEPT })
    // The text is not part of the bitmap, because only the phone has the fonts.
    const ground = `<image width="${width}" height="${height}" href="data:image/webp;base64,${Buffer.from(picture).toString('base64')}"/>`
    return drawing(context, svg(width, height, ground, words(title, line, width, height)))
  })
  .get('/upfile/editor/:name', (context, next) => {
    const picture = entryOf(editorPictures, context.req.param('name'))
    return picture ? drawing(context, picture()) : next()
  })
  .get('/upfile/sample/:name', async (context) => {
    const name = context.req.param('name')
    const bytes = await sampleMedia(name)?.catch(() => undefined)
    if (!bytes) return context.notFound()
    return sendFile(context, { type: TYPES[name.split('.').at(-1)!]!, bytes })
  })
  .get('/upfile/*', (context) => {
    const file = db.files.get(context.req.path)
    return file ? sendFile(context, file) : context.notFound()
  })
