import { watch } from 'vue'
import { followKeyboard } from '@/platform/screen'
import { imClient } from '@/areas/chat/imClient'
import { useImSrv } from '@/areas/chat/imSrv'
import { webImEvent } from '@/areas/chat/unread'
import { clipBoardJumpCheck, getToken, writeLog } from '@/libs/core'
import { whenIdle, watchApp } from '@/platform/app'
import { savesData, watchNetwork } from '@/platform/device'
import { emit, onEvent } from '@/platform/events'
import { acceptMouseAndKeys } from '@/platform/mouseAndKeys'
import { preloadToast } from '@/platform/notice'
import { topPage } from '@/platform/pages'
import { useUserSrv } from '@/state/userSrv'
import { catchUp, loadConfiguration } from './catchUp'
import { prefetchPages } from './pageFiles'

/** Passes the state of the chat connection to the pages. */
function watchChat() {
  const imSrv = useImSrv()
  imClient.sethooks('status', (status) => {
    if (!status.isShow) emit('onNetWorkOpen')
    imSrv.setState(status)
  })
  webImEvent({ imSrv, userSrv: useUserSrv() })
}

/** Starts everything that runs independently of the pages. */
export function startApp() {
  followKeyboard()
  watchChat()
  catchUp()
  void clipBoardJumpCheck()
  watchNetwork((connected) => (connected ? catchUp() : imClient.drop()))
  watchApp({
    show: () => {
      void topPage.value?.emit('show')
      catchUp()
      void clipBoardJumpCheck()
    },
    hide: () => void topPage.value?.emit('hide'),
    error: (error) => writeLog(0, 'App Error', error),
  })
  onEvent('onUserOnline', catchUp)
  // With an expired token, all requests are refused. Once it is removed, load what is missing.
  onEvent('onUserOffline', catchUp)
  onEvent('onRetry', catchUp)
  // A busy service may have refused the configuration. Unlike a lost connection, this opens no page with a retry.
  watch(topPage, loadConfiguration)
  // The event behind a push message may have changed the user's data, and a tap on the message opens a page that shows
  // them.
  onEvent('onPushMsg', () => void useUserSrv().loadUser())
  // The page may show outdated data: an order was paid, a request was refused, or a write ended after the user had
  // moved to this page. Reload it, as on every return to a page.
  const reloadPage = () => void topPage.value?.emit('show')
  const lookAgain = () => {
    reloadPage()
    if (getToken()) void useUserSrv().loadUser()
  }
  onEvent('onOrderPaid', reloadPage)
  onEvent('onRefused', lookAgain)
  onEvent('onOvertaken', lookAgain)
  acceptMouseAndKeys()
  void whenIdle(3000).then(() => {
    void preloadToast()
    if (!savesData()) prefetchPages()
  })
}
