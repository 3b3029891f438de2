import { beforeEach, expect, test } from 'vitest'
import { unknownStar } from '@/areas/star/starSrv'
import { handlers, type Call } from '../../core/area'
import { db, resetRecords } from '../../core/db'
import { operator } from '../../core/operator'
import './profiles'
import { starOf, stars } from './stars'

beforeEach(resetRecords)

const [me] = db.users
const send = (body: object) =>
  handlers['/starv2/index/addstar']!({ body, me } as Call) as Promise<unknown>

test('what a profile lacks is filled at once, other changes wait for staff', async () => {
  const { id, cover, ...known } = starOf(4)
  expect(cover).toBe('')
  send({ ...known, id, cover: '/upfile/star/a.jpg', alname: '野草莓', weibo: '' })
  expect(starOf(id)).toMatchObject({ cover: '/upfile/star/a.jpg', alname: '野草' })

  const body = JSON.stringify({ id: 701 })
  await operator.request(`/suggestions/${encodeURIComponent('通过')}`, { method: 'POST', body })
  expect(starOf(id)).toEqual({ ...known, id, cover: '/upfile/star/a.jpg', alname: '野草莓' })
})

test('a new star keeps the account number of a link, and has a name of its own', () => {
  const { id: _, ...profile } = stars.list[0]!
  const fresh = { ...unknownStar(), ...profile, weibo: 'https://weibo.example/u/5500010086?from=x' }
  expect(() => send(fresh)).toThrow('该明星已存在')
  send({ ...fresh, star: '夏小鱼' })
  expect(stars.list.at(-1)).toMatchObject({ star: '夏小鱼', weiboid: '5500010086', status: 0 })
  const { phone } = me!
  me!.phone = ''
  expect(() => send({ ...fresh, star: '夏大鱼' })).toThrow('绑定手机')
  me!.phone = phone
})
