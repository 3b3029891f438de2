import { createPinia, setActivePinia } from 'pinia'
import { effectScope } from 'vue'
import { expect, test } from 'vitest'
import { APIPATH } from '@/libs/config'
import { fakeService } from '@/testing'
import type { PicturePost } from './mediav2Srv'
import { usePictures } from './usePictures'

test('a picture appears only once in a list, even if a further page contains it again', async () => {
  setActivePinia(createPinia())
  const posts = (...ids: number[]) => ids.map((id) => ({ id }) as PicturePost)
  const sent = fakeService({ [APIPATH.starv2_medialist]: { code: 0, list: posts(2, 3) } })
  const pictures = effectScope().run(() => usePictures(posts(1, 2)))!

  const ids = () => pictures.rows.map(({ id }) => id)
  await pictures.load({ ismore: true })
  expect(ids()).toEqual([1, 2, 3])
  await pictures.load({})
  expect(ids()).toEqual([2, 3])

  // A service may refuse requests without these fields.
  const everything = { userid: 0, starid: 0, topicid: 0, query: '', tagid: 0, sorts: 0 }
  expect(sent[0]!.body).toMatchObject(everything)
})
