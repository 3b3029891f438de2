/*
 * Calls the payout handler as a fan, as the head of a station and as another member, then reads
 * the head's notices to see which changes were reported.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { handlers, type Call } from '../../core/area'
import { db, resetRecords } from '../../core/db'
import { stationOfUser } from '../station/stations'
import './handlers'

// The handler asks for a verification code, which these calls don't carry.
vi.mock('../account/codes', () => ({ takeCode: () => undefined }))
beforeEach(resetRecords)

test('the head of a station is notified when somebody else changes its payout account', () => {
  const [fan, , head, , finance] = db.users as [(typeof db.users)[0], ...typeof db.users]
  const change = (me: typeof fan, body: object) =>
    handlers['/user/certify/payment']!({ me, user: me, body } as unknown as Call)
  const notices = () => {
    const { list } = handlers['/user/sitemsg']!({ me: head, body: {} } as unknown as Call) as {
      list: { msg: string }[]
    }
    return list.map(({ msg }) => msg)
  }
  // Without this right the handler would refuse the member's change.
  stationOfUser(finance!.id)!
    .members.find(({ userid }) => userid === finance!.id)!
    .access.push('F007')
  void change(fan, { alipay: 'fan@zelvo.example' })
  void change(head!, { alipay: 'head@zelvo.example' })
  // An empty body changes nothing, so even another member's call must not cause a notice.
  void change(finance!, {})
  expect(notices()).toEqual([])
  void change(finance!, { alipay: 'mine@zelvo.example' })
  expect(notices()).toEqual([expect.stringContaining('阿柚')])
})
