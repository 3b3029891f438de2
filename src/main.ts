import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { sleep } from '@/libs/core'
import { idle } from '@/platform/app'
import { startClock } from '@/platform/clock'
import { insist } from '@/platform/code'
import { startPages, topPage } from '@/platform/pages'
import { spareMotion } from '@/platform/screen'
import { followTouches } from '@/platform/touch'
import App from '@/shell/App.vue'
import { loadEarly } from '@/shell/pageFiles'
import '@/styles/base.css'

spareMotion()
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
  await idle(3000)
  const { startApp } = await insist(() => import('@/shell/launch'))
  startApp()
}
// Not awaited: what is fetched later waits for this file to be through.
void start()
