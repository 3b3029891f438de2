import { orderSum } from '@/areas/order/orderRecord'
import { records } from '../../core/db'
import { addDesk, operator } from '../../core/operator'
import { chargedOrder, redeem } from './orders'

/** The payment provider. It looks up a charge, takes the payment, and confirms it to the service and the phone. */

const AS_USUAL = '正常'
const line = records(() => ({ next: AS_USUAL }))

const set = (next: string) => () => void (line.next = next)

/** The payment always succeeds. Only its confirmation can get lost or arrive twice. */
addDesk('confirmations', {
  title: '支付渠道的确认',
  rows: () => [{ id: 'next', text: `下一笔：${line.next}`, actions: ['丢失', '重复'] }],
  actions: { 丢失: set('丢失'), 重复: set('重复') },
})

operator
  .get('/phone/charge/:code', ({ req, json }) => {
    const order = chargedOrder(req.param('code'))
    return order ? json({ title: order.title, amount: orderSum(order) }) : json({}, 404)
  })
  .post('/phone/charge/:code', ({ req, json }) => {
    const code = req.param('code')
    const { next } = line
    line.next = AS_USUAL
    const first = redeem(code)
    if (next === '丢失') return json({}, 504)
    return json({ paid: next === '重复' ? redeem(code) : first })
  })
