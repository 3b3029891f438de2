import type { Page } from '@playwright/test'
import { expect, test } from './phone'

/** Counts the calls of a path. */
function callsOf(page: Page, path: string) {
  let calls = 0
  page.on('request', (request) => {
    if (new URL(request.url()).pathname === path) calls++
  })
  return () => calls
}

test('a list tells what failed and what is empty, and loads anew when it is pulled', async ({
  phone,
}) => {
  const calls = callsOf(phone.page, '/pieces/rows')
  await phone.openPiece('refreshList')
  await phone.sees('¥49.00')
  await phone.tap('出错')
  await phone.tap('重试')
  await phone.sees('网络不太稳定')

  await phone.tap('5 行')
  await phone.tap('出错')
  await phone.sees('没有更多了')
  const before = calls()
  await phone.swipe([180, 250], [180, 500])
  await expect.poll(calls).toBe(before + 1)

  await phone.tap('0 行')
  await phone.sees('暂无数据')
})

test('a list finds its own rows again when another page has used their place', async ({
  phone,
}) => {
  await phone.openPiece('refreshList')
  await phone.sees('¥53.00')
  const other = '#/pieces/index?show=refreshList&total=1'
  await phone.page.evaluate((address) => (location.hash = address), other)
  await expect(phone.front.getByRole('article')).toHaveCount(1)
  await phone.page.goBack()
  await expect(phone.front.getByRole('article')).toHaveCount(20)
})
