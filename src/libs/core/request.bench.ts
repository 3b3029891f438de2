import { bench, vi } from 'vitest'
import { fakeService } from '@/testing'
import { decrypt, encrypt } from '../scrambler'
import { httpRequest } from '.'

vi.mock('@/platform/pages', () => ({ openPage: vi.fn(), replacePage: vi.fn() }))

const list = Array.from({ length: 20 }, (_, id) => ({
  id,
  title: '林夏 25 岁生日应援',
  price: id * 9.9,
}))
const reply = { code: 0, list }

bench('a page of a list, scrambled and back', () => {
  decrypt(encrypt(JSON.stringify(reply)))
})

bench('a request over the whole road', async () => {
  fakeService({ '/resource': reply })
  await httpRequest('/resource', { body: { offset: 0, limit: 20 }, scramble: true })
})
