import { HOUR } from '@/libs/core/dates'
import { Hono } from 'hono'
import { streamSSE } from 'hono/streaming'
import type { IncomingMessage } from 'node:http'
import type { Capability } from '@/platform/simulator'
import { refuse, Refusal } from './area'
import { clockAhead, moveClock, now, resetClock } from './clock'
import { db, openSession, publicProfile, poster, resetRecords } from './db'
import operatorPage from './operator.html?raw'

/**
 * A section of the operator page, which plays staff, time, other people and the simulated phone. Each area adds its
 * desk. The page shows the rows with their buttons. Tests trigger the same actions: `POST /operator/<desk>/<action>`
 * with the row's id.
 */
export interface Desk {
  title: string
  rows: () => { id: string | number; text: string; actions?: string[] }[]
  /** Fields of a form above the rows, by name. Its button triggers the first action of the desk. */
  form?: Record<string, string>
  actions: Record<string, (fields: Record<string, string>) => unknown>
}

const OFFERS: Record<Capability, string[]> = {
  push: ['local'],
  payment: ['alipay', 'wxpay'],
  oauth: ['weixin', 'qq', 'sinaweibo', 'apple'],
  ocr: ['local'],
  face: ['local'],
  share: ['weixin', 'sinaweibo', 'qq'],
  advert: ['local'],
  installer: ['local'],
  apps: ['qq'],
  address: ['local'],
}

/** Addresses for the simulated phone, with their coordinates. */
const PLACES = [
  [121.55, 31.21, { province: '上海市', city: '上海市', district: '浦东新区', street: '锦绣路' }],
  [120.02, 30.28, { province: '浙江省', city: '杭州市', district: '余杭区', street: '文一西路' }],
  [116.4, 39.9, { province: '北京市', city: '北京市', district: '东城区', street: '东长安街' }],
  [113.33, 23.13, { province: '广东省', city: '广州市', district: '天河区', street: '天河路' }],
  [104.08, 30.65, { province: '四川省', city: '成都市', district: '锦江区', street: '春熙路' }],
] as const

const offers = new Map<string, boolean>(
  Object.entries(OFFERS).flatMap(([capability, names]) =>
    names.map((name) => [`${capability}/${name}`, true] as const),
  ),
)

/** Connected phones, which receive notifications and changes of the clock. */
const phones = new Set<(event: string, data: unknown) => void>()
const tellPhones = (event: string, data: unknown) => phones.forEach((tell) => tell(event, data))

const desks: Record<string, Desk> = {
  clock: {
    title: '时钟',
    form: { hours: '小时' },
    rows: () => [{ id: 'now', text: new Date(now()).toLocaleString('zh-CN') }],
    actions: {
      快进: ({ hours }) => {
        // After a word or a number that is too large, the clock would have no valid time until the records are reset.
        if (!(Math.abs(Number(hours)) < 1e6)) refuse('小时应为数字，最多6位')
        moveClock(Number(hours) * HOUR)
        tellPhones('clock', clockAhead())
      },
    },
  },
  records: {
    title: '数据',
    rows: () => [{ id: 'all', text: '恢复到启动时的样子', actions: ['恢复'] }],
    actions: {
      恢复: () => {
        // The times of the sample data depend on the clock, so it is reset first.
        resetClock()
        resetRecords()
        offers.forEach((_, name) => offers.set(name, true))
        tellPhones('clock', 0)
      },
    },
  },
  sessions: {
    title: '已登录用户',
    form: { phone: '手机号' },
    rows: () =>
      [...db.sessions].map(([token, userid]) => ({
        id: token,
        text: publicProfile(userid).nick,
        actions: ['下线'],
      })),
    actions: {
      // Returns the token, for requests sent by hand.
      登录: ({ phone }) => {
        const user = db.users.find((record) => record.phone === phone)
        return user && { token: openSession(user) }
      },
      下线: ({ id }) => db.sessions.delete(id!),
    },
  },
  push: {
    title: '推送通知',
    form: { title: '标题', text: '内容', link: '链接' },
    rows: () => [{ id: 'phones', text: `${phones.size} 台手机在线` }],
    actions: {
      发送: ({ title, text, link }) => tellPhones('push', { title, text, payload: { link } }),
    },
  },
  offers: {
    title: '手机支持的服务',
    rows: () =>
      [...offers].map(([name, on]) => ({
        id: name,
        text: `${name} ${on ? '✓' : '—'}`,
        actions: ['切换'],
      })),
    actions: { 切换: ({ id }) => offers.set(id!, !offers.get(id!)) },
  },
}

export function addDesk(name: string, desk: Desk) {
  desks[name] = desk
}

interface Connection {
  incoming?: IncomingMessage
}

/** Whether the request comes from this machine. Other devices in the network may only use `/phone`. */
const isHere = ({ incoming }: Connection = {}) =>
  !incoming || /^(::1|(::ffff:)?127\..*)$/.test(incoming.socket.remoteAddress ?? '')

export const operator = new Hono<{ Bindings: Connection }>()
  .use(async ({ env, req, json }, next) => {
    const isPhone = /^\/operator\/phone(\/|$)/.test(req.path)
    if (!isPhone && !isHere(env)) return json({ code: 403, msg: '请在本机打开运营台' }, 403)
    // Any website open on this machine could send these requests. The `Origin` header shows which one does.
    const page = req.header('Origin')
    const isForeign = !!page && page !== new URL(req.url).origin
    if (!isPhone && isForeign) return json({ code: 403, msg: '请在运营台操作' }, 403)
    return next()
  })
  .get('/', ({ html }) => html(operatorPage))
  .get('/desks', ({ json }) =>
    json(
      Object.entries(desks).map(([name, { title, form, rows, actions }]) => ({
        name,
        title,
        form,
        rows: rows(),
        actions: Object.keys(actions),
      })),
    ),
  )
  .get('/phone', ({ json }) => {
    const offered = Object.keys(OFFERS).map((capability) => [
      capability,
      OFFERS[capability as Capability].filter((name) => offers.get(`${capability}/${name}`)),
    ])
    return json({ offers: Object.fromEntries(offered) })
  })
  .get('/phone/advert/:placement', ({ json }) => {
    const title = '夏日汽水节'
    const picture = poster('tropical-drink', '1050x240', title)
    return json({ title, picture })
  })
  // Returns the known address that is nearest to a point.
  .get('/phone/address', ({ req, json }) => {
    const [longitude = 0, latitude = 0] = (req.query('at') ?? '').split(',').map(Number)
    const away = ([east, north]: readonly [number, number, ...unknown[]]) =>
      Math.hypot(east - longitude, north - latitude)
    const [, , place] = PLACES.toSorted((one, other) => away(one) - away(other))[0]!
    return json(place)
  })
  .get('/phone/events', (context) =>
    streamSSE(context, async (stream) => {
      const tell = (event: string, data: unknown) =>
        void stream.writeSSE({ event, data: JSON.stringify(data) }).catch(() => phones.delete(tell))
      phones.add(tell)
      // The clock may have been moved while the phone was disconnected.
      tell('clock', clockAhead())
      await new Promise<void>((left) => stream.onAbort(left))
      phones.delete(tell)
    }),
  )
  .post('/:desk/:action', async ({ req, json }) => {
    const action = desks[req.param('desk')]?.actions[req.param('action')]
    if (!action) return json({ code: 404, msg: '没有这个操作' }, 404)
    try {
      const result = await action(await req.json<Record<string, string>>())
      return json({ code: 0, result: typeof result === 'object' ? result : undefined })
    } catch (error) {
      if (error instanceof Refusal) return json({ code: error.code, msg: error.msg }, 409)
      throw error
    }
  })
