import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { sleep } from '@/libs/core'
import { idle } from '@/platform/app'
import { startClock } from '@/platform/clock'
import { startPages, topPage } from '@/platform/pages'
import { spareMotion } from '@/platform/screen'
import { followTouches } from '@/platform/touch'
import App from '@/shell/App.vue'
import '@/styles/base.css'

spareMotion()
followTouches()
startClock()
startPages()
const ready = new Promise<void>((resolve) => topPage.value?.on('ready', resolve))
createApp(App).use(createPinia()).mount('#app')

/** The first page comes first: nothing that the launch fetches may hold it up. */
async function launch() {
  await Promise.race([ready, sleep(1)])
  await idle(500)
  const { startApp } = await import('@/shell/launch')
  startApp()
}
// Not awaited: what is fetched later waits for this file to be through.
void launch()
