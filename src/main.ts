import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { sleep } from '@/libs/core'
import { whenIdle } from '@/platform/app'
import { startClock } from '@/platform/clock'
import { retryUntilDone } from '@/platform/code'
import { startPages, topPage } from '@/platform/pages'
import { reduceMotion } from '@/platform/screen'
import { followTouches } from '@/platform/touch'
import App from '@/shell/App.vue'
import { loadEarly } from '@/shell/pageFiles'
import '@/styles/base.css'

reduceMotion()
followTouches()
startClock()
startPages()

/** The first page comes first: nothing that the launch fetches may hold it up. */
async function start() {
  const page = topPage.value!
  const ready = new Promise<void>((resolve) => page.on('ready', resolve))
  // The script of a shared page comes along with this one. Drawn at once, it need not take the place of a skeleton.
  await Promise.race([loadEarly(page.path).catch(() => {}), sleep(0.2)])
  createApp(App).use(createPinia()).mount('#app')
  await Promise.race([ready, sleep(1)])
  await whenIdle(3000)
  const { startApp } = await retryUntilDone(() => import('@/shell/launch'))
  startApp()
}
// Not awaited: what is fetched later waits for this file to be through.
void start()
