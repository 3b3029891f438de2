import { watchApp, whenIdle } from '@/platform/app'
import { isConnected, watchNetwork } from '@/platform/device'
import { emit } from '@/platform/events'
import { topPage } from '@/platform/pages'
import { removeStorage } from '@/platform/storage'
import { cache } from '@/libs/cache'
import {
  clipBoardJumpCheck,
  FAILED,
  getToken,
  go2SigninRedirect,
  setStore,
  shadowSAPI,
  sleep,
  writeLog,
} from '@/libs/core'
import { imClient } from '@/libs/imClient'
import { prefetch } from '@/libs/prefetch'
import { bootStrap, webImEvent } from '@/libs/startup'
import type { Store } from '@/state'
import { prefetchPages } from './pageFiles'

/** Once per start of the app. Each awaited step must end before the next: later ones build on it. */
async function onLaunch(store: Store) {
  removeStorage(FAILED)
  await cache.init()
  await shadowSAPI()
  await bootStrap()
  emit('onAppLaunchChk')
  setStore(store)
  prefetch(store)
  webImEvent(store)
  void store.configSrv.loadIndex()
  void store.configSrv.loadConfig()
  watchNetwork((connected) => {
    if (connected && getToken()) void imClient.init()
    else imClient.drop()
  })
  imClient.sethooks('status', (status) => {
    if (!status.isShow) emit('onNetWorkOpen')
    store.imSrv.setState(status)
  })
  writeLog(3, 'App Launch')
}

/** Each time the app comes to the front, and once beside the launch. */
async function onShow(store: Store) {
  void topPage.value?.tell('show')
  await cache.init()
  await clipBoardJumpCheck()
  if (getToken()) {
    if (!imClient.socks && isConnected()) void imClient.init()
    await store.userSrv.loadUser()
    void store.userSrv.syncUserStats()
    void store.skillSrv.loadServiceDetail()
    void store.imSrv.loadUser({ limit: 20, offset: 0 })
    go2SigninRedirect()
  }
  writeLog(3, 'App Show')
}

/** Waits for the first page to stand, so that nothing the launch fetches holds it up. */
function firstScreen(): Promise<unknown> {
  const ready = new Promise<void>((resolve) => topPage.value?.on('ready', resolve))
  return Promise.race([ready, sleep(1)])
}

export async function startApp(store: Store) {
  await firstScreen()
  void onLaunch(store)
  watchApp({
    show: () => void onShow(store),
    hide: () => {
      void topPage.value?.tell('hide')
      writeLog(3, 'App Hide')
    },
    error: (error) => writeLog(0, 'App Error', error),
  })
  whenIdle(prefetchPages)
}
