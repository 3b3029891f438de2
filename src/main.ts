import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { sleep } from '@/libs/core'
import { whenIdle } from '@/platform/app'
import { startClock } from '@/platform/clock'
import { retryUntilDone } from '@/platform/code'
import { startPages, topPage } from '@/platform/pages'
import { reduceMotion } from '@/platform/screen'
import { followTouches } from '@/platform/touch'
import { followTranslation } from '@/platform/translation'
import { superviseVideos } from '@/platform/videos'
import App from '@/shell/App.vue'
import { loadEarly } from '@/shell/pageFiles'
import '@/styles/base.css'

reduceMotion()
followTouches()
followTranslation()
startClock()
startPages()
superviseVideos()

/** Shows the first page before it loads anything else, because further downloads would delay that page. */
async function start() {
  const page = topPage.value!
  const ready = new Promise<void>((resolve) => page.on('ready', resolve))
  // The script of a shared page arrives together with this one. Waiting for it briefly avoids showing a skeleton first.
  await Promise.race([loadEarly(page.path).catch(() => {}), sleep(0.2)])
  createApp(App).use(createPinia()).mount('#app')
  await Promise.race([ready, sleep(1)])
  await whenIdle(3000)
  const { startApp } = await retryUntilDone(() => import('@/shell/launch'))
  startApp()
}
// Not awaited, because files that are loaded later wait until this module has finished.
void start()
