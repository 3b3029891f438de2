import { beforeEach, expect, test } from 'vitest'
import type { UserReply } from '@/state/userRecord'
import { handlers, type Call } from '../../core/area'
import { db, newUser, openSession, resetRecords, userOf } from '../../core/db'
import { operator } from '../../core/operator'
import '../account/handlers'
import '../identity/handlers'
import { identity, keepRealName, readFor, realNameOf } from '../identity/identity'
import { market, type Goods } from '../market/goods'
import { proceedsOf } from '../market/sales'
import '../order/afterSales'
import '../order/handlers'
import { buildOrder, findOrders, redeem, confirmPayment } from '../order/orders'
import type { Job } from '../skill/job'
import { countedPayments, skill } from '../skill/skill'
import '../skill/refunds'
import '../star/fans'
import { toOwnStation } from '../station/stations'
import { sampleAddress } from './addresses'
import './overview'
import { creditMoney, debitCoins, debitMoney, walletOf } from './wallet'
import { openWithdrawal } from './withdrawals'

beforeEach(resetRecords)

const [FAN, SECOND, HEAD, HELPER] = [0, 1, 2, 5]
const call = <Reply>(path: string, body: object = {}, who = SECOND) => {
  const me = db.users[who]!
  return handlers[path]!({ body, me, user: me } as Call) as Reply
}
const operate = (desk: string, action: string, fields: object) =>
  operator.request(`/${desk}/${encodeURIComponent(action)}`, {
    method: 'POST',
    body: JSON.stringify(fields),
  })

test("a wallet can't be overdrawn, and its balance is the sum of its ledger", () => {
  const { id } = db.users[FAN]!
  expect(walletOf(id)).toEqual({ last_coin: 2486, total_coin: 2636, last_amount: 120 })
  expect(() => debitCoins(id, 2487, '送花')).toThrow('Kiv币不足')
  debitCoins(id, 2486, '送花')
  creditMoney(id, 0.1, '退款')
  debitMoney(id, 120.1, '提现')
  expect(() => debitMoney(id, 0.01, '提现')).toThrow('余额不足')
  expect(walletOf(id)).toEqual({ last_coin: 0, total_coin: 2636, last_amount: 0 })
})

test('bought coins are credited once, however often the provider reports the payment', () => {
  const purchase = { paytype: 6, channel: 'alipaygs', goodsid: 2, nsize: 1 }
  const { charge } = call<{ charge: string }>('/payment/build', purchase)
  expect([redeem(charge), redeem(charge)]).toEqual([true, true])
  expect(walletOf(db.users[SECOND]!.id).last_coin).toBe(110)
})

test('card and face data sent by the phone is ignored', () => {
  for (const path of ['/a.jpg', '/b.jpg', '/c.jpg']) {
    db.files.set(path, { type: 'image/jpeg', bytes: new Uint8Array(1) })
  }
  const claim = { name: '别人', idno: '990101199001010000', similarity: '100' }
  const pictures = { front: '/a.jpg', verso: '/b.jpg', myself: '/c.jpg' }
  const submit = () => call<{ status: number }>('/tcface/result', { ...claim, ...pictures })
  const { datas } = call<{ datas: { key: string } }>('/tcface/startocr')
  expect(submit).toThrow('请先完成')
  readFor(datas.key, 'front')
  expect(() => call('/tcface/startcheck', claim)).toThrow('不一致')
  readFor(datas.key, 'back')

  for (const similarity of ['49.9', 'unknown']) {
    identity.camera.similarity = similarity
    readFor(datas.key, 'face')
    expect(submit).toThrow('低于50%')
  }
  identity.camera.similarity = '79'
  readFor(datas.key, 'face')
  expect(submit()).toEqual({ status: 0 })
  expect(realNameOf(db.users[SECOND]!.id)).toMatchObject({ realname: '李可', status: 0 })
})

test('members of a station learn that its head is verified, but not their ID number or pictures', () => {
  const cardFor = (who: number) => call<UserReply>('/user/basicv2', {}, who).idcard!
  const { idnostr, mobile, myself } = cardFor(HEAD)
  const shown = cardFor(HELPER)
  expect(shown).toMatchObject({ userid: db.users[HEAD]!.id, status: 1, realname: '林*' })
  expect(JSON.stringify(shown)).not.toMatch(new RegExp(`${idnostr}|${mobile}|${myself}|front`))
})

test('only approval gives the owner of a station all rights', async () => {
  const { id } = db.users[SECOND]!
  db.files.set('/p.jpg', { type: 'image/jpeg', bytes: new Uint8Array(1) })
  const papers = { name: '屿光', weibo: 'https://x.example', pftype: 2, starid: 2, thumb: '/p.jpg' }
  call('/user/site/certify', papers)
  expect(toOwnStation(id)).toMatchObject({ status: 0, issuper: false, star: '周屿' })
  // The application can still be corrected.
  call('/user/site/certify', { ...papers, name: '屿光应援站' })
  await operate('stations', '通过', { id: toOwnStation(id)!.id })
  expect(toOwnStation(id)).toMatchObject({ status: 1, issuper: true, name: '屿光应援站' })
  expect(() => call('/user/site/certify', papers)).toThrow('已通过认证')
})

test("one default address comes first, and users can't change the addresses of others", () => {
  const list = () =>
    call<{ list: { id: number; isdefault: number }[] }>('/user/address/lists', {}, FAN).list
  const [first, second] = list()
  call('/user/address/setDefault', { id: second!.id }, FAN)
  expect(list()).toMatchObject([
    { id: second!.id, isdefault: 1 },
    { id: first!.id, isdefault: 0 },
  ])
  expect(() => call('/user/address/delete', { id: first!.id }, HEAD)).toThrow('不存在')
})

test("a deleted account can't be signed in to, and others see a placeholder name", () => {
  const gone = newUser({ nickname: '路过的云', email: 'cloud@zelvo.example' })
  db.users.push(gone)
  const who = db.users.length - 1
  const token = openSession(gone)
  keepRealName(gone.id, { realname: '云舒' })
  call('/starv2/mine/dofriends', { isfocus: 1, touserid: db.users[FAN]!.id }, who)
  const fans = () => {
    const body = { userid: db.users[FAN]!.id }
    return call<{ user: { focusus: number } }>('/starv2/index/profile', body).user.focusus
  }
  const before = fans()
  expect(() => call('/user/index/unregister', {}, HEAD)).toThrow('您是粉丝站成员')
  // Too little for a withdrawal.
  creditMoney(gone.id, 0.99, '集市出售')
  call('/user/index/unregister', {}, who)
  expect(fans()).toBe(before - 1)
  expect(userOf(token)).toBeUndefined()
  expect(realNameOf(gone.id)).toBeUndefined()
  expect(call('/user/exists/account', { data: 'cloud@zelvo.example' })).toEqual({ exists: false })
  expect(db.users.find(({ id }) => id === gone.id)?.nickname).toBe('已注销用户')
})

test.each<[string, (userid: number) => unknown, string]>([
  ['money in the wallet', (id) => creditMoney(id, 12.5, '集市出售'), '钱包还有¥12.50'],
  [
    'a withdrawal',
    (id) => {
      const me = db.users.at(-1)!
      const ask = { source: 'wallet', refid: id, amount: 5, ratio: 0, alipay: 'a' } as const
      openWithdrawal({ me, body: {} } as Call, ask)
    },
    '提现正在处理',
  ],
  [
    'a parcel that has not been shipped',
    (id) => {
      const body = { paytype: 6, channel: 'alipaygs' }
      const items = [{ itemid: 1, name: '手幅', ads: '', nums: 1, amount: 10 }]
      const purchase = { optype: 12, title: '手幅', items, address: sampleAddress(id) }
      buildOrder({ me: db.users.at(-1)!, body } as unknown as Call, purchase)
      confirmPayment(findOrders(() => true)[0]!)
    },
    '订单「手幅」尚未完成',
  ],
  [
    'a sale',
    (userid) => {
      const isOpen = (goods: Goods) => goods.buyerid && !goods.received && proceedsOf(goods).length
      Object.assign(market.goods.find(isOpen)!, { userid })
    },
    '交易尚未完成',
  ],
  [
    'a job',
    (opuserid) => {
      const isOpen = (job: Job) => job.opuserid && !job.isconfirm && countedPayments(job).length
      Object.assign(skill.jobs.find(isOpen)!, { opuserid })
    },
    '尚未完成',
  ],
])("an account can't be deleted while its user has %s", (_, begin, says) => {
  const leaving = newUser({ nickname: '路过的云', email: 'cloud@zelvo.example' })
  const who = db.users.push(leaving) - 1
  begin(leaving.id)
  expect(() => call('/user/index/unregister', {}, who)).toThrow(says)
  expect(call('/user/exists/account', { data: leaving.email })).toEqual({ exists: true })
})
