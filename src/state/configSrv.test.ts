import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { getFileAPIURL } from '@/libs/core'
import { tabBar } from '@/platform/tabBar'
import { fakeService, later, type Sent } from '@/testing'
import { useConfigSrv } from './configSrv'

const kept = new Map<string, string>()
vi.mock('@/libs/cache', () => ({
  cache: {
    get: (key: string) => Promise.resolve(JSON.parse(kept.get(key) ?? 'null')),
    set: (key: string, value: object) => void kept.set(key, JSON.stringify(value)),
    remove: (key: string) => void kept.delete(key),
  },
}))

beforeEach(() => {
  kept.clear()
  setActivePinia(createPinia())
})

const icons = (count: number) =>
  Array.from({ length: count }, (_, i) => ({ noselect: `/n${i}.png`, select: `/s${i}.png` }))

test('the home page data is requested once, and an unreadable size does not break it', async () => {
  const lsizes = ['{"width":3,"height":4}', 'wide', undefined]
  const datas = { items: 1, tabbar: icons(4), starMedias: lsizes.map((lsize) => ({ lsize })) }
  const sent = fakeService({ '/indexv2/configv4': { code: 0, datas } })
  const configSrv = useConfigSrv()
  const sizes = () => configSrv.indexdatas!.starMedias!.map(({ lsize }) => lsize)
  expect(await Promise.all([configSrv.loadIndex(), configSrv.loadIndex()])).toEqual([true, true])
  expect(sizes()).toEqual([{ width: 3, height: 4 }, {}, {}])
  expect(tabBar[0]!.icon).toContain('/static/')

  expect(await configSrv.loadIndex()).toBe(true)
  expect(sizes()[0]).toEqual({ width: 3, height: 4 })
  expect(sent).toMatchObject([{ body: { skey: 'zelvo_home' } }])
})

test('stale data leaves the cache at once, and no earlier response replaces the new data', async () => {
  const [before, after] = [later<object>(), later<object>()]
  const home = (items: number) => ({ code: 0, datas: { items } })
  const replies = [() => home(1), before.reply, after.reply]
  fakeService({ '/indexv2/configv4': () => replies.shift()!() })
  const configSrv = useConfigSrv()
  await configSrv.loadIndex()
  expect(kept.size).toBe(1)
  const skipCache = configSrv.loadIndex({ skipCache: true })
  expect(kept.size).toBe(0)
  const again = configSrv.loadIndex({ skipCache: true })
  before.answer(home(1))
  await skipCache
  after.answer(home(2))
  await again
  expect(configSrv.indexdatas).toEqual({ items: 2 })
})

test('five icons of the service replace those of the tab bar', async () => {
  fakeService({ '/indexv2/configv4': { code: 0, datas: { tabbar: icons(5) } } })
  await useConfigSrv().loadIndex()
  expect(tabBar[4]).toMatchObject({ text: '我的', icon: '/n4.png', selectedIcon: '/s4.png' })
})

test('a configuration without stars is applied, and does not change the home page data', async () => {
  const reply = { code: 0, hclinks: { safe: '/pages/x' }, fileUrl: 'https://files.example' }
  fakeService({ '/config': { ...reply, indexdatas: { items: 2 } } })
  const configSrv = useConfigSrv()
  configSrv.initSet({ indexdatas: { items: 1 } })
  await configSrv.loadConfig()
  expect(configSrv.hclinks.safe).toBe('/pages/x')
  expect(configSrv.indexdatas).toEqual({ items: 1 })
  expect(getFileAPIURL()).toBe('https://files.example')
})

test('occupations become options, also from the cache', async () => {
  const stars = { occupation: ['歌手'] }
  fakeService({ '/config': { code: 0, stars, indexdatas: { items: 1 } } })
  const configSrv = useConfigSrv()
  for (const _ of ['asked', 'cached']) {
    await configSrv.loadConfig()
    expect(configSrv.stars!.occupation).toEqual([{ name: '歌手', select: false }])
  }
})

test('a late response does not replace the contacts that were requested last', async () => {
  const slow = later<object>()
  const contacts = (name: string) => ({ code: 0, list: [{ name, wx: '' }] })
  fakeService({
    '/config/airline': ({ body }: Sent) => (body.ostype === 1 ? slow.reply() : contacts('小V')),
  })
  const configSrv = useConfigSrv()
  const late = configSrv.loadAirline({ ostype: 1 })
  await configSrv.loadAirline({ ostype: 2 })
  slow.answer(contacts('小K'))
  expect(await late).toMatchObject([{ name: '小K' }])
  expect(configSrv.weixin).toMatchObject([{ name: '小V' }])
})
