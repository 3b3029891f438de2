import type { Context } from 'hono'
import { html } from 'hono/html'
import { AUCTION } from '@/areas/funding/projectRecord'
import type { RemarkField } from '@/areas/order/orderRecord'
import { KIND, PAID } from '@/areas/order/orderRecord'
import { DAY } from '@/libs/core/dates'
import { placeText } from '@/libs/placeText'
import type { Address } from '@/state/userRecord'
import { area, Refusal } from '../../core/area'
import { seconds } from '../../core/clock'
import { config } from '../../core/config'
import { records } from '../../core/db'
import { pages } from '../../core/pages'
import { COURIERS } from '../../core/parcels'
import { shipOrder } from '../order/afterSales'
import { changeOrder, ordersOfKind, type Order } from '../order/orders'
import { hasRight, stationById } from '../station/stations'
import { winnersOf } from './auctions'
import { LISTS, serveList } from './listFiles'
import { ownProject, type StoredProject } from './projects'

/** Shipping the goods of a project: the list of addresses, and the tracking numbers. */

/**
 * Returns the parcels of a project, each as the list of its orders. The winner of an auction gets one parcel for all
 * bids.
 */
function toShip(project: StoredProject): [Order, ...Order[]][] {
  const paid = ordersOfKind(KIND.FUNDING).filter(
    ({ refid, status }) => refid === project.id && status === PAID,
  )
  if (project.ostype !== AUCTION) return paid.map((order) => [order])
  return winnersOf(project).flatMap((winner) => {
    const [last, ...others] = paid.filter(({ userid }) => userid === winner)
    return last ? [[last, ...others]] : []
  })
}

const addressOf = ({ attchs }: Order) => JSON.parse(attchs || '{}') as Partial<Address>

const placeOf = (address: Partial<Address>) => placeText(address, config.address.citys)

/** Describes the content of a parcel. The lines of a bid count its increments, not pieces. */
const goodsOf = ({ ostype, goods }: StoredProject, { items }: Order) =>
  (ostype === AUCTION ? [{ name: goods[0]!.name, nums: 1 }] : items)
    .map(({ name, nums }) => `${name} ×${nums}`)
    .join('；')

function shippingList(project: StoredProject): string[][] {
  const rows = toShip(project).map(([order]) => {
    const address = addressOf(order)
    const remarks = JSON.parse(order.remarks || '[]') as RemarkField[]
    return [
      order.ordersn,
      goodsOf(project, order),
      address.name ?? '',
      address.tel ?? '',
      placeOf(address),
      remarks.map(({ name, value }) => `${name}：${value}`).join('；'),
      order.paytime,
    ]
  })
  const head = ['订单编号', '商品', '收件人', '电话', '地址', '备注', '付款时间']
  return [head, ...rows]
}

serveList('/idols/mine/shipexport', shippingList)

/* The page for entering tracking numbers on a computer, without the app. */

/** The permission behind a link. The page shows addresses, so the user's right is checked on every request. */
interface Pass {
  project: StoredProject
  userid: number
  expire: number
}

const links = records(() => ({
  /** Permissions by the key in the link. Each key opens the page or submits its form only once. */
  open: new Map<string, Pass>(),
}))

function newKey(pass: Pass): string {
  const key = crypto.randomUUID()
  links.open.set(key, pass)
  return key
}

function takeKey(key: string): Pass | undefined {
  const pass = links.open.get(key)
  links.open.delete(key)
  if (!pass || pass.expire <= seconds()) return undefined
  return hasRight(pass.userid, stationById(pass.project.sid), LISTS) ? pass : undefined
}

/** Returns what was typed for an order. */
type Typed = (field: 'express' | 'trackno', order: Order) => string

const parcelRow = (project: StoredProject, order: Order, typed: Typed) => html`
  <tr>
    <td>${order.ordersn}</td>
    <td>${goodsOf(project, order)}</td>
    <td>${addressOf(order).name}　${placeOf(addressOf(order))}</td>
    <td>
      <select name="express-${order.id}" aria-label="快递公司">
        ${Object.entries(COURIERS).map(
          ([name, code]) =>
            html`<option value="${code}" ${typed('express', order) === code ? 'selected' : ''}>
              ${name}
            </option>`,
        )}
      </select>
      <input
        name="trackno-${order.id}"
        value="${typed('trackno', order)}"
        placeholder="运单号"
        aria-label="运单号"
      />
    </td>
  </tr>
`

function answer(context: Context, pass?: Pass, said = '', typed: Typed = () => '') {
  const project = pass?.project
  const waiting = project ? toShip(project).filter(([{ shipstatus }]) => !shipstatus) : []
  return context.html(
    html`<!doctype html>
      <html lang="zh-CN">
        <meta charset="utf-8" />
        <title>上传物流</title>
        <body style="max-width: 1100px; margin: 0 auto; padding: 24px; font: 15px/1.75 system-ui">
          <h1 style="font-size: 22px">${project?.title ?? '链接已失效，请至后台重新复制'}</h1>
          <p role="status">${said}</p>
          ${project && !waiting.length ? html`<p>没有待发货的订单</p>` : ''}
          ${
            pass && waiting.length
              ? html`<form method="post" action="/idols/parcels/${newKey(pass)}">
                  <table cellpadding="8">
                    ${waiting.map(([order]) => parcelRow(pass.project, order, typed))}
                  </table>
                  <button>提交</button>
                </form>`
              : ''
          }
        </body>
      </html>`,
  )
}

pages
  .get('/idols/parcels/:key', (context) => answer(context, takeKey(context.req.param('key'))))
  .post('/idols/parcels/:key', async (context) => {
    const pass = takeKey(context.req.param('key'))
    if (!pass) return answer(context)
    const { project } = pass
    const form = await context.req.parseBody()
    const typed: Typed = (field, { id }) => String(form[`${field}-${id}`] ?? '').trim()
    let sent = 0
    // A wrong number doesn't stop the others. It stays in the form, so that the user can correct it.
    const refusals = new Set<string>()
    for (const [order, ...others] of toShip(project)) {
      const trackno = typed('trackno', order)
      if (!trackno || order.shipstatus) continue
      try {
        shipOrder(order, typed('express', order), trackno)
      } catch (error) {
        if (!(error instanceof Refusal)) throw error
        refusals.add(error.msg)
        continue
      }
      const { logistics, shipstatus } = order
      for (const other of others) changeOrder(other, { logistics, shipstatus })
      sent++
    }
    return answer(context, pass, [`已提交${sent}个包裹`, ...refusals].join('；'), typed)
  })

area({
  '/idols/mine/dolink': ({ me, body, origin }) => {
    const project = ownProject(me, body.yyaid, LISTS)
    const key = newKey({ project, userid: me.id, expire: seconds() + DAY })
    return { link: `${origin}/idols/parcels/${key}` }
  },
})
