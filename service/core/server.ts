import { Hono } from 'hono'
import { cors } from 'hono/cors'
import { HTTPException } from 'hono/http-exception'
import { decrypt, encrypt } from '@/libs/scrambler'
import { agreements } from './agreements'
import { handlers, Refusal, refuse, SIGNED_OUT, type Body } from './area'
import { atMost, readable } from './bodies'
import { requireTime } from './busy'
import { catchUp } from './clock'
import './config'
import { once, type Answer } from './once'
import { userOf } from './db'
import { operator } from './operator'
import { pages } from './pages'
import { tracking } from './parcels'
import './pieces'
import { agreedReply, agreedRequest, requireFields } from './strict'
import { uploads } from './uploads'

/** Areas register their handlers when they are loaded. */
import.meta.glob(['../areas/**/*.ts', '!../areas/**/*.test.ts'], { eager: true })

/** Requests and responses under these paths are plain JSON. */
const PLAIN = new Set([
  '/idols/daysign/mine',
  '/idols/join/certify',
  '/captcha/image',
  '/resource/config',
  '/resource/classic',
  '/resource/reserve',
  '/upfile/stream',
])

/** Longer than any text that a form accepts. */
const LONGEST = 1024 * 1024

function parse(sent: string, plain: boolean): Body {
  const body: unknown = JSON.parse((plain ? sent : decrypt(sent, LONGEST)) || '{}')
  if (typeof body !== 'object' || !body || Array.isArray(body)) throw new Error('not a record')
  return body as Body
}

interface URLParts {
  path: string
  origin: string
}

async function answer({ path, origin }: URLParts, body: Body, token: string): Promise<Answer> {
  const handler = Object.hasOwn(handlers, path) ? handlers[path] : undefined
  if (!handler) {
    console.warn(`no handler for ${path}`)
    return { code: 404, msg: `本地服务还没有 ${path}` }
  }
  const user = userOf(token)
  try {
    requireTime(path)
    requireFields(path, body)
    if (token && !user) refuse('登录已失效,请重新登录', SIGNED_OUT)
    const payload = await handler({
      body,
      token,
      origin,
      user,
      get me() {
        return user ?? refuse('请先登录账号!!!', SIGNED_OUT)
      },
    })
    return { code: 0, ...payload }
  } catch (error) {
    if (error instanceof Refusal) return { code: error.code, msg: error.msg, ...error.more }
    throw error
  }
}

/** Whether a page may use the service, such as a production build on another port of this machine. */
const isOnSameHost = (page: string, service: string) =>
  URL.canParse(page) && new URL(page).hostname === new URL(service).hostname

/** The service as the app sees it, with wire format, uploads and operator page. */
export const service = new Hono()
  .use((_, next) => {
    catchUp()
    return next()
  })
  .route('/operator', operator)
  // Follows the operator page, which other pages must not use.
  .use(
    cors({
      origin: (page, { req }) => (isOnSameHost(page, req.url) ? page : null),
      exposeHeaders: ['Date'],
    }),
  )
  .route('/', agreements)
  .route('/', tracking)
  .route('/', pages)
  .route('/', uploads)
  .get('/shadowv2.js', ({ req, text }) => text(encrypt(JSON.stringify([new URL(req.url).origin]))))
  .post('*', atMost(LONGEST), async ({ req, json, text }) => {
    const { path } = req
    const plain = PLAIN.has(path)
    const sent = await readable(async () => parse(await req.text(), plain))
    const body = agreedRequest(path, sent)
    const token = req.header('SIGNATURE') ?? ''
    const answered = await once({ path, token, body }, (content) =>
      answer({ path, origin: new URL(req.url).origin }, content, token),
    )
    const reply = agreedReply(path, answered)
    return plain ? json(reply) : text(encrypt(JSON.stringify(reply)))
  })
  .onError((error, { json }) => {
    if (error instanceof HTTPException) {
      return json({ code: error.status, msg: error.message }, error.status)
    }
    console.error(error)
    return json({ code: 500, msg: '本地服务出错了' }, 500)
  })
