import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { setToken } from '@/libs/core'
import { fakeService } from '@/testing'
import { useAnonySrv } from './anonySrv'

test('the chosen persona stays, while the service still offers it', async () => {
  setActivePinia(createPinia())
  const persona = { nick: '月亮背面的人', avatar: '' }
  let users = [persona, persona, persona]
  const sent = fakeService({ '/starv2/anonymous/rnduser': () => ({ code: 0, users }) })
  const anonySrv = useAnonySrv()
  expect(await anonySrv.loadAnonymous()).toBe(false)
  expect(sent).toHaveLength(0)

  setToken('a token')
  anonySrv.setPersona(2)
  await anonySrv.loadAnonymous()
  expect(anonySrv.uidx).toBe(2)
  users = [persona]
  await anonySrv.loadAnonymous()
  expect(anonySrv.uidx).toBe(0)
})
