import { imClient } from '@/areas/chat/imClient'
import { cache } from '@/libs/cache'
import {
  clipBoardJumpCheck,
  getToken,
  go2SigninRedirect,
  setStore,
  shadowSAPI,
  writeLog,
} from '@/libs/core'
import { webImEvent } from '@/areas/chat/unread'
import { bootStrap } from '@/libs/versions'
import { idle, watchApp } from '@/platform/app'
import { isConnected, watchNetwork } from '@/platform/device'
import { emit } from '@/platform/events'
import { acceptMouseAndKeys } from '@/platform/mouseAndKeys'
import { prepareTexts } from '@/platform/notice'
import { topPage } from '@/platform/pages'
import { prefetchPages } from './pageFiles'
import { prefetch } from './prefetch'
import { createStore, type Store } from './store'

/** Once per start of the app. Each awaited step must end before the next: later ones build on it. */
async function onLaunch(store: Store) {
  await cache.init()
  await shadowSAPI()
  await bootStrap()
  emit('onAppLaunchChk')
  prefetch(store)
  webImEvent(store)
  void store.configSrv.loadIndex()
  void store.configSrv.loadConfig()
  writeLog(3, 'App Launch')
}

/** Keeps the chat connected, and tells the pages how it stands. */
function watchChat({ imSrv }: Store) {
  watchNetwork((connected) => {
    if (connected && getToken()) void imClient.init()
    else imClient.drop()
  })
  imClient.sethooks('status', (status) => {
    if (!status.isShow) emit('onNetWorkOpen')
    imSrv.setState(status)
  })
}

/** Each time the app comes to the front, and once beside the launch. */
async function onShow(store: Store) {
  await cache.init()
  // The phone may ask the person first.
  void clipBoardJumpCheck()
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

/** Starts what the app does beside its pages. */
export function startApp() {
  const store = createStore()
  // The launch may wait long for the service; who signs in meanwhile must have their coins and cards.
  setStore(store)
  watchChat(store)
  void onLaunch(store)
  void onShow(store)
  watchApp({
    show: () => {
      void topPage.value?.tell('show')
      void onShow(store)
    },
    hide: () => {
      void topPage.value?.tell('hide')
      writeLog(3, 'App Hide')
    },
    error: (error) => writeLog(0, 'App Error', error),
  })
  acceptMouseAndKeys()
  void idle(3000).then(() => {
    void prepareTexts()
    prefetchPages()
  })
}
