import { Hono } from 'hono'
import { decrypt, encrypt } from '@/libs/scrambler'
import { Refusal, refuse, SIGNED_OUT, type Area, type Body } from './area'
import { agreements } from './agreements'
import { account } from './areas/account'
import { anonymous } from './areas/anonymous'
import { home } from './areas/home'
import { identity } from './areas/identity'
import { order } from './areas/order'
import { pieces } from './areas/pieces'
import { square } from './areas/square'
import { station } from './areas/station'
import { tools } from './areas/tools'
import { uploads } from './areas/uploads'
import { user } from './areas/user'
import { versions } from './areas/versions'
import { chat } from './chat'
import { codes } from './codes'
import { userOf } from './db'
import { operator } from './operator'

/** Every handler of the service by its path. */
const handlers: Area = {
  ...account,
  ...anonymous,
  ...chat,
  ...codes,
  ...home,
  ...identity,
  ...order,
  ...pieces,
  ...square,
  ...station,
  ...tools,
  ...user,
  ...versions,
}

/** These speak plain JSON, both ways. */
const PLAIN = new Set([
  '/captcha/image',
  '/resource/config',
  '/resource/classic',
  '/resource/reserve',
  '/upfile/stream',
])

interface URLParts {
  path: string
  origin: string
}

async function answer({ path, origin }: URLParts, body: Body, token: string): Promise<object> {
  const handler = Object.hasOwn(handlers, path) ? handlers[path] : undefined
  if (!handler) {
    console.warn(`no handler for ${path}`)
    return { code: 404, msg: `本地服务还没有 ${path}` }
  }
  const user = userOf(token)
  try {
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
    if (error instanceof Refusal) return { code: error.code, msg: error.msg }
    throw error
  }
}

/** The service as the app sees it: the wire format, the uploads and the operator page. */
export const service = new Hono()
  .route('/', agreements)
  .route('/', uploads)
  .route('/operator', operator)
  .get('/shadowv2.js', ({ req, text }) => text(encrypt(JSON.stringify([new URL(req.url).origin]))))
  .post('*', async ({ req, json, text }) => {
    const { path } = req
    const sent = await req.text()
    const plain = PLAIN.has(path)
    const body = JSON.parse((plain ? sent : decrypt(sent)) || '{}') as Body
    const reply = await answer(
      { path, origin: new URL(req.url).origin },
      body,
      req.header('SIGNATURE') ?? '',
    )
    return plain ? json(reply) : text(encrypt(JSON.stringify(reply)))
  })
  .onError((error, { json }) => {
    console.error(error)
    return json({ code: 500, msg: '本地服务出错了' }, 500)
  })
