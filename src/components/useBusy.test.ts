import { effectScope } from 'vue'
import { expect, test } from 'vitest'
import { useBusy } from './useBusy'

test('a second tap has no effect until the first work has succeeded or failed', async () => {
  const scope = effectScope()
  const { busy, run } = scope.run(useBusy)!
  let orders = 0
  let finish!: () => void
  const pay = () => {
    orders++
    return new Promise<void>((resolve) => (finish = resolve))
  }
  const first = run(pay)
  void run(pay)
  expect([orders, busy.value]).toEqual([1, true])
  finish()
  await first
  expect(busy.value).toBe(false)

  await expect(run(() => Promise.reject(new Error('refused')))).rejects.toThrow('refused')
  expect(busy.value).toBe(false)

  scope.stop()
  void run(pay)
  expect(orders).toBe(1)
})
