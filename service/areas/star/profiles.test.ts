/*
 * Sends fan requests straight to the registered handlers and checks the shared star and suggestion
 * lists afterwards. Approval runs either through the operator's request interface or directly
 * through decide(). Some modules are imported only for what they do on loading: profiles.ts, for
 * example, registers its handlers and the way a granted change is applied.
 */
import { beforeEach, expect, test } from 'vitest'
import { GRANTED, TAG } from '@/areas/star/reviewCase'
import { unknownStar } from '@/areas/star/starSrv'
import { handlers, type Call } from '../../core/area'
import { art, db, resetRecords } from '../../core/db'
import { operator } from '../../core/operator'
import './patrol'
import './profiles'
import { starOf, stars } from './stars'
import { decide, suggestions } from './suggestions'
import './tags'

beforeEach(resetRecords)

const [me] = db.users
/**
 * The handler for addstar is not async, so a refusal is thrown during the call and toThrow can
 * catch it.
 */
const send = (body: object) =>
  handlers['/starv2/index/addstar']!({ body, me } as Call) as Promise<unknown>

test('missing fields of a profile are filled at once, other changes need approval', async () => {
  const { id, cover, ...known } = starOf(4)
  expect(cover).toBe('')
  send({ ...known, id, cover: '/upfile/star/a.jpg', alname: '野草莓', weibo: '' })
  // The cover was empty and is filled at once, while alname already had a value and waits for
  // approval.
  expect(starOf(id)).toMatchObject({ cover: '/upfile/star/a.jpg', alname: '野草' })

  const body = JSON.stringify({ id: suggestions.list[0]!.id })
  await operator.request(`/suggestions/${encodeURIComponent('通过')}`, { method: 'POST', body })
  expect(starOf(id)).toEqual({ ...known, id, cover: '/upfile/star/a.jpg', alname: '野草莓' })
})

test('suggestions are compared with the current state, and close when it matches them', () => {
  const { id, ...known } = starOf(4)
  for (const alname of ['草莓', '莓莓', '莓莓']) send({ ...known, id, cover: art('cat'), alname })
  const [last, second, first] = suggestions.list
  decide(first!, GRANTED)
  // Granting 草莓 rebases the suggestions that are still open, so the old value here is no longer
  // 野草.
  expect(second!.odatas.alname).toBe('草莓')
  decide(second!, GRANTED)
  // Nobody decided this one. It also asked for 莓莓, so change() granted it when the profile got
  // that value.
  expect(last!.status).toBe(GRANTED)

  const wish = suggestions.list.find(({ reftype }) => reftype === TAG)!
  const [userid] = wish.concerned
  const owner = db.users.find((user) => user.id === userid)
  const body = { mediaid: wish.refid, id: (wish.datas.tag as { id: number }).id }
  void handlers['/starv2/tags/deltags']!({ body, me: owner } as unknown as Call)
  expect(wish.status).toBe(GRANTED)
})

test('a new star keeps only the account number of a link, and needs a unique name', () => {
  const { id: _, ...profile } = stars.list[0]!
  const fresh = { ...unknownStar(), ...profile, weibo: 'https://weibo.example/u/5500010086?from=x' }
  expect(() => send(fresh)).toThrow('该明星已存在')
  send({ ...fresh, star: '夏小鱼' })
  expect(stars.list.at(-1)).toMatchObject({ star: '夏小鱼', weiboid: '5500010086', status: 0 })
  // The phone is put back at the end because `me` is one object shared by the tests.
  const { phone } = me!
  me!.phone = ''
  expect(() => send({ ...fresh, star: '夏大鱼' })).toThrow('绑定手机')
  me!.phone = phone
})
