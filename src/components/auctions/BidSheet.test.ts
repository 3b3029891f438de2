/*
 * Mounts the bid sheet with null for the start price, the step and both sums, then checks that it
 * shows a price of 0 instead of a placeholder and that a click still passes on a payment.
 */
import { createPinia } from 'pinia'
import { createApp, h, nextTick, type Component } from 'vue'
import { expect, test, vi } from 'vitest'
import BidSheet from './BidSheet.vue'

test('a user can bid if the service omits the sums before the first bid', async () => {
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      observe() {}
    },
  )
  const pay = vi.fn()
  const terms = { amount: null, paiedAmount: null }
  const auction = { picture: '', name: '拨片', start: null, step: null, terms, onPay: pay }
  const sheet = document.createElement('div')
  const render = () => h(BidSheet as Component, auction)
  createApp({ render }).use(createPinia()).mount(sheet)
  // Waits for Vue to finish pending updates before the text is read.
  await nextTick()
  expect(sheet.textContent).toContain('起拍价：¥0')
  expect(sheet.textContent).not.toContain('--')
  sheet.querySelector<HTMLElement>('.btn')!.click()
  expect(pay).toHaveBeenCalledWith('1.00', 1)
})
