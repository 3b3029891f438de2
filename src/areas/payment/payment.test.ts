import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import type { OrderCharge } from '@/areas/order/orderRecord'
import type { PaymentOutcome } from '@/platform/payment'
import type { PageNavigation } from '@/platform/pages'
import { useBusy } from '@/components/useBusy'
import { BUSY, DAY, sleep } from '@/libs/core'
import { clearStorage } from '@/platform/storage'
import { fakeService, later, type Sent } from '@/testing'
import { payByTransfer, payInApp } from './payment'
import { forgetPayment, keepPayment } from './pendingPayments'
import { resumePayments } from './resumePayments'

vi.mock('@/platform/notice', () => ({
  showText: vi.fn(),
  whileLoading: (_: string, work: () => unknown) => work(),
}))
const { showText } = await import('@/platform/notice')
vi.mock('@/platform/payment', () => ({ paymentProviders: async () => ['alipay'], pay: vi.fn() }))
const { pay } = await import('@/platform/payment')
const open = vi.fn()
vi.mock('@/platform/pages', async (original) => ({
  ...(await original<typeof import('@/platform/pages')>()),
  currentPageNavigation: () => ({ open, isClear: () => true }),
}))
const from = { open } as unknown as PageNavigation

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  setActivePinia(createPinia())
  clearStorage([])
})
afterEach(() => void vi.useRealTimers())

const said = () => vi.mocked(showText).mock.calls.map(([text]) => text)
const went = () => vi.mocked(open).mock.calls.map(([path]) => path)

const built: OrderCharge = { code: 0, charge: 'c', ordersn: '7' }
const order = (status: number, ended?: string) => ({
  code: 0,
  order: { status, ended, channel: 'alipaygs' },
})
const lost = () => {
  throw new TypeError('Failed to fetch')
}
const RESULT = '/pages/paysuccess?s=7'
const ORDERS = '/pages/mine/order'

test.each<[string, OrderCharge | null | false, PaymentOutcome, object, string[], string[], string]>(
  [
    ['the provider reports success', built, 'paid', lost, ['支付成功...'], [RESULT], 'paid'],
    ['the payer cancels', built, 'cancelled', lost, ['支付已取消'], [], ''],
    ['only the service confirms', built, 'unknown', order(1), ['支付成功...'], [RESULT], 'paid'],
    ['goods sold out', built, 'unknown', order(-1, '库存不足'), ['库存不足'], [], 'refused'],
    [
      'the money arrives too late',
      built,
      'unknown',
      order(2, '库存不足'),
      ['库存不足，款项已原路退回'],
      [],
      'refused',
    ],
    [
      'the service does not know the outcome',
      built,
      'unknown',
      order(0),
      ['暂未收到支付结果，请勿重复付款'],
      [RESULT],
      'unclear',
    ],
    [
      'no response',
      built,
      'unknown',
      lost,
      ['暂未收到支付结果，请勿重复付款'],
      [RESULT],
      'unclear',
    ],
    [
      'the order gets no response',
      null,
      'paid',
      lost,
      ['未收到下单结果，请先在我的订单中查看'],
      [ORDERS],
      '',
    ],
    ['a refusal', { ...built, code: 7, msg: '已售罄' }, 'paid', lost, ['已售罄'], [], 'refused'],
    [
      'the service refuses without a reason',
      { ...built, code: 7 },
      'paid',
      lost,
      ['请求支付业务逻辑处理失败.'],
      [],
      'refused',
    ],
    ['the payer has already seen the refusal', false, 'paid', lost, [], [], 'refused'],
  ],
)('%s', async (_, reply, outcome, answer, texts, pages, hooks) => {
  fakeService({ '/user/order/detail': answer, '/user/wallet': { code: 0 } })
  vi.mocked(pay).mockResolvedValue(outcome)
  const heard: string[] = []
  const hook = (name: string) => () => void heard.push(name)
  const payment = payInApp({
    channel: 'alipaygs',
    from,
    order: async () => reply,
    paid: hook('paid'),
    unclear: hook('unclear'),
    refused: hook('refused'),
  })
  await vi.runAllTimersAsync()
  await payment
  expect(said()).toEqual(texts)
  expect(went()).toEqual(pages)
  expect(heard.join(' ')).toBe(hooks)
})

test.each<[string, object, string[], string[], number?]>([
  ['is still unpaid', order(0), ['上一笔付款暂未到账，如未付款请再次支付'], []],
  ['has been paid', order(1), ['上一笔订单已支付，请勿重复付款'], [RESULT]],
  ['was refunded', order(2, '库存不足'), ['上一笔订单：库存不足，款项已原路退回'], [RESULT]],
  ['gets no response', lost, [BUSY], []],
  ['still gets none after two days', lost, ['支付已取消'], [], 2],
])('a new payment, if an earlier one %s', async (_, answer, texts, pages, days = 0) => {
  fakeService({ '/user/order/detail': answer, '/user/wallet': { code: 0 } })
  vi.mocked(pay).mockResolvedValue('cancelled')
  keepPayment('7')
  vi.setSystemTime(Date.now() + days * DAY * 1000)
  const payment = payInApp({
    channel: 'alipaygs',
    from,
    order: async () => ({ ...built, ordersn: '8' }),
  })
  await vi.runAllTimersAsync()
  await payment
  expect(said()).toEqual(texts)
  expect(went()).toEqual(pages)
})

test('the payer is asked only once about an earlier payment that is still unpaid', async () => {
  fakeService({ '/user/order/detail': order(0), '/user/wallet': { code: 0 } })
  vi.mocked(pay).mockResolvedValue('cancelled')
  keepPayment('7')
  const orders = vi.fn(async () => ({ ...built, ordersn: '8' }))
  for (const count of [0, 1]) {
    void payInApp({ channel: 'alipaygs', from, order: orders })
    await vi.runAllTimersAsync()
    expect(orders).toHaveBeenCalledTimes(count)
  }
})

test('an earlier payment without a response hides no other one that has been paid', async () => {
  const answer = ({ body }: Sent) => (body.s === '7' ? order(1) : lost())
  fakeService({ '/user/order/detail': answer, '/user/wallet': { code: 0 } })
  for (const ordersn of ['6', '7']) keepPayment(ordersn)
  void resumePayments()
  await vi.runAllTimersAsync()
  expect([said(), went()]).toEqual([['支付成功...'], [RESULT]])
})

test('a payment that gets no response about an earlier one does not end the lookup in the background', async () => {
  const answers = [lost, lost, () => order(1)]
  fakeService({
    '/user/order/detail': () => sleep(1).then(answers.shift()),
    '/user/wallet': { code: 0 },
  })
  keepPayment('7')
  void resumePayments()
  const orders = vi.fn(async () => built)
  void payInApp({ channel: 'alipaygs', from, order: orders })
  await vi.runAllTimersAsync()
  expect([said(), went()]).toEqual([[BUSY, '支付成功...'], [RESULT]])
  expect(orders).not.toHaveBeenCalled()
})

/** Each function makes the user busy, and returns one that ends it. */
const BUSY_USERS = {
  typing() {
    const field = document.body.appendChild(document.createElement('input'))
    field.focus()
    return () => field.remove()
  },
  'sending a form'() {
    const response = later()
    void effectScope().run(useBusy)!.run(response.reply)
    return () => response.answer({})
  },
  'on a page whose work never ends, until it closes'() {
    const page = effectScope()
    void page.run(useBusy)!.run(later().reply)
    return () => page.stop()
  },
}
test.each(Object.entries(BUSY_USERS))(
  'the result of an earlier payment does not open while the user is %s',
  async (_, begin) => {
    fakeService({ '/user/order/detail': order(1), '/user/wallet': { code: 0 } })
    keepPayment('7')
    const end = begin()
    void resumePayments()
    await vi.advanceTimersByTimeAsync(20_000)
    expect([said(), went()]).toEqual([['支付成功...'], []])
    end()
    await vi.runAllTimersAsync()
    expect([said(), went()]).toEqual([['支付成功...', '上一笔订单：支付成功'], [RESULT]])
  },
)

test.each([
  ['is being looked up', 1000, []],
  ['has just been announced', 3000, ['支付成功...']],
  ['waits until the user has stopped typing', 20_000, ['支付成功...']],
])(
  'a new payment reports an earlier one whose result %s, and the next one creates an order',
  async (_, delay, texts) => {
    const slowly = () => sleep(2.5).then(() => order(1))
    fakeService({ '/user/order/detail': slowly, '/user/wallet': { code: 0 } })
    vi.mocked(pay).mockResolvedValue('cancelled')
    keepPayment('7')
    const endTyping = BUSY_USERS.typing()
    void resumePayments()
    await vi.advanceTimersByTimeAsync(delay)
    endTyping()
    const payAgain = async () => {
      void payInApp({ channel: 'alipaygs', from, order: async () => ({ ...built, ordersn: '8' }) })
      await vi.runAllTimersAsync()
    }
    await payAgain()
    const reported = [...texts, '上一笔订单已支付，请勿重复付款']
    expect([said(), went()]).toEqual([reported, [RESULT]])
    await payAgain()
    expect([said(), went()]).toEqual([[...reported, '支付已取消'], [RESULT]])
  },
)

test('a user who has seen an earlier payment on its order page can pay for something else at once', async () => {
  fakeService({ '/user/order/detail': order(1), '/user/wallet': { code: 0 } })
  vi.mocked(pay).mockResolvedValue('cancelled')
  keepPayment('7')
  const field = document.body.appendChild(document.createElement('input'))
  field.focus()
  void resumePayments()
  await vi.advanceTimersByTimeAsync(3000)
  forgetPayment('7')
  void payInApp({ channel: 'alipaygs', from, order: async () => ({ ...built, ordersn: '8' }) })
  await vi.runAllTimersAsync()
  field.remove()
  expect([said(), went()]).toEqual([['支付成功...', '支付已取消'], []])
})

test('an unlisted order can be placed again if its response is lost', async () => {
  await payInApp({ channel: 'alipaygs', from, unlisted: true, order: async () => null })
  expect(said()).toEqual(['未收到下单结果，请重试'])
  expect(went()).toEqual([])
})

test('a second payment creates no order while the first one is pending', async () => {
  const first = later<OrderCharge>()
  const orders = vi.fn(first.reply)
  vi.mocked(pay).mockResolvedValue('cancelled')
  const payment = { channel: 'alipaygs', from, order: orders }
  const payments = [payInApp(payment), payInApp(payment)]
  await payments[1]
  expect(said()).toEqual(['订单提交中...'])
  first.answer(built)
  await payments[0]
  expect(orders).toHaveBeenCalledOnce()
  await payInApp(payment)
  expect(orders).toHaveBeenCalledTimes(2)
})

test.each([
  [
    'a new order may exist, so the list of orders opens',
    false,
    '未收到下单结果，请先在我的订单中查看',
    [ORDERS],
  ],
  ['the transfer for an existing order can be sent again', true, '未收到提交结果，请重试', []],
])('without a response, %s', async (_, existing, text, pages) => {
  const texts = { waiting: '', thanks: '成功' }
  const taken = payByTransfer({ from, order: async () => null, existing, ...texts })
  await vi.runAllTimersAsync()
  expect(await taken).toBeUndefined()
  expect(said()).toEqual([text])
  expect(went()).toEqual(pages)
})
