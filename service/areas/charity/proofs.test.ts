/*
 * Follows proofs of donations made elsewhere from their submission through the verdict of staff to
 * the public list and the certificate. Fans act through the handlers, staff through the operator's
 * requests, and both work on the same records, which are reset before each test. Nearly all checks
 * look at the star's list, as it differs between the donor and other users until a proof is
 * verified.
 */
import { beforeEach, expect, test } from 'vitest'
import {
  REFUSED,
  VERIFIED,
  WAITING,
  type CharityUnit,
  type DonationCertificate,
  type ProofRow,
  type StarCharity,
} from '@/areas/charity/donationRecord'
import { handlers, type Call } from '../../core/area'
import { db, resetRecords } from '../../core/db'
import { operator } from '../../core/operator'
import { ANIMALS, projects } from './catalogue'
import { recordDonation } from './donations'
import { giftTo } from './gifts'
import './proofs'

beforeEach(() => {
  resetRecords()
  // A proof may only name pictures that are stored. Just the path is looked up, so the file can be
  // empty.
  db.files.set('/upfile/kibble.png', { type: 'image/png', bytes: new Uint8Array() })
})

const [FAN, FRIEND] = db.users.map(({ id }) => id) as [number, number]
/** A star without donations. */
const STAR = 20

function call<Reply>(path: string, body: object = {}, who = FAN) {
  const me = db.users.find(({ id }) => id === who)!
  // Handlers read the acting fan from `me`, but the public list reads the optional `user`, so both
  // are set.
  return handlers[`/benefit/gysite${path}`]!({ body, me, user: me } as Call) as Reply
}
const organizations = (who?: number) =>
  call<{ btorgs: CharityUnit[] }>('/orgs', {}, who).btorgs.map(({ name }) => name)
const rows = (filter: object = {}, who = FAN) =>
  call<{ list: ProofRow[] }>('/dolist', { starid: STAR, ...filter }, who).list
const judge = (id: number, verdict: string) =>
  operator.request(`/proofs/${encodeURIComponent(verdict)}`, {
    method: 'POST',
    body: JSON.stringify({ id }),
  })

const cats = projects.find(({ title }) => title === '流浪猫口粮')!
/**
 * A valid proof of donated goods. The tests override single fields of it; to give money, `goods`
 * must be emptied too, because goods take precedence over an amount.
 */
const proof = {
  starid: STAR,
  gyobject: ANIMALS,
  gyorg: cats.btorgid,
  gyproject: cats.id,
  goods: '包狗粮50KG',
  amount: '',
  desc: '送到救助站了',
  thumbs: ['/upfile/kibble.png'],
}

test('a proof has a certificate and points after staff have verified it', async () => {
  call('/docertify', proof)
  call('/docertify', { ...proof, goods: '', amount: '12.5' })
  // The newest donation comes first, so the money, submitted second, is the first row.
  const [money, goods] = rows() as [ProofRow, ProofRow]
  // `ordstr` is empty although the proof names a project, because no order belongs to it.
  expect(goods).toMatchObject({ status: 0, goods: '包狗粮50KG', nickname: '小满', ordstr: '' })
  expect(money.goods).toBe('¥12.50')
  expect(() => call('/dodetail', { id: goods.id })).toThrow('正在核验')

  await judge(goods.id, '通过')
  await judge(money.id, '拒绝')
  expect(call<{ datas: DonationCertificate }>('/dodetail', { id: goods.id }).datas.thumbs).toEqual(
    proof.thumbs,
  )
  expect(() => call('/dodetail', { id: money.id })).toThrow('未通过')
  // Only the donor sees proofs that are pending or refused.
  call('/docertify', proof)
  // The newest first: the proof just submitted, the refused money, then the verified goods.
  expect(rows().map(({ status }) => status)).toEqual([WAITING, REFUSED, VERIFIED])
  expect(rows({}, FRIEND).map(({ status }) => status)).toEqual([VERIFIED])
  const { stats } = call<{ datas: StarCharity }>('/dostats', { starid: STAR }).datas
  // Only the verified goods count. They give the flat 20 points, and the type has one donation.
  expect(stats).toMatchObject({ score: 20, [ANIMALS]: 1 })
})

// Each row spoils one field and names a part of the expected message. The description has spaces
// around it to show that they don't count towards the 4 characters.
test.each([
  [{ starid: 0 }, '明星'],
  [{ gyobject: 0 }, '公益类型'],
  [{ gyorg: '' }, '公益组织'],
  [{ gyproject: 1 }, '公益项目'],
  [{ goods: '', amount: '-5' }, '金额'],
  [{ desc: ' 很好 ' }, '4个字'],
  [{ thumbs: [] }, '图片'],
  [{ thumbs: ['/upfile/none.png'] }, '图片'],
])('a proof with %j is refused', (part, why) => {
  expect(() => call('/docertify', { ...proof, ...part })).toThrow(why)
  // Asked as the donor, who would also see a waiting proof, so the empty list shows that nothing
  // was recorded.
  expect(rows()).toEqual([])
})

test('other users find a proposed organization after a proof for it was verified', async () => {
  const proposal = { title: '星海护鲸', name: '净滩日', gyobject: ANIMALS, contact: '@星海' }
  call('/doprojects', proposal)
  const own = call<{ btorgs: CharityUnit[] }>('/orgs').btorgs.at(-1)!
  expect(own.name).toBe('星海护鲸')
  expect(organizations(FRIEND)).not.toContain('星海护鲸')
  const named = call<{ projects: CharityUnit[] }>('/projects', { btorgid: own.id }).projects[0]!
  const units = { gyorg: own.id, gyproject: named.id }
  // An organization that is still only proposed can't be used by another fan, even one who knows
  // its id.
  expect(() => call('/docertify', { ...proof, ...units }, FRIEND)).toThrow('公益组织')

  call('/docertify', { ...proof, ...units })
  // Verifying the proof also publishes the proposed project, and with it the organization becomes
  // visible to others.
  await judge(rows()[0]!.id, '通过')
  expect(organizations(FRIEND)).toContain('星海护鲸')
})

test('donations are found by type, project, organization and visible name', () => {
  // Donations recorded without a status are verified from the start, so no verdict is needed here.
  recordDonation({ ...giftTo(cats), userid: FAN, starid: STAR, amount: 5 })
  recordDonation({
    ...giftTo(projects[0]!),
    userid: FRIEND,
    starid: STAR,
    amount: 5,
    anonymous: true,
  })
  const found = (filter: object) => rows(filter).map(({ gyprojects }) => gyprojects)
  expect(found({ gyobject: ANIMALS })).toEqual([cats.title])
  // The three words match the donor's name, the project and the organization, in this order.
  for (const query of ['小满', '流浪猫', '小爪']) expect(found({ query })).toEqual([cats.title])
  // The search looks at the names shown in the rows. An anonymous donation shows the common
  // nickname there, so the donor's own name can't find it.
  expect(found({ query: '栗子' })).toEqual([])
})
