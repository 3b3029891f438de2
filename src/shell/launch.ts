import { followKeyboard } from '@/platform/screen'
import { imClient } from '@/areas/chat/imClient'
import { useImSrv } from '@/areas/chat/imSrv'
import { webImEvent } from '@/areas/chat/unread'
import { clipBoardJumpCheck, getToken, writeLog } from '@/libs/core'
import { whenIdle, watchApp } from '@/platform/app'
import { watchNetwork } from '@/platform/device'
import { emit, onEvent } from '@/platform/events'
import { acceptMouseAndKeys } from '@/platform/mouseAndKeys'
import { prepareTexts } from '@/platform/notice'
import { topPage } from '@/platform/pages'
import { useUserSrv } from '@/state/userSrv'
import { catchUp } from './catchUp'
import { prefetchPages } from './pageFiles'

/** Tells the pages how the chat connection stands. */
function watchChat() {
  const imSrv = useImSrv()
  imClient.sethooks('status', (status) => {
    if (!status.isShow) emit('onNetWorkOpen')
    imSrv.setState(status)
  })
  webImEvent({ imSrv, userSrv: useUserSrv() })
}

/** Starts what the app does beside its pages. */
export function startApp() {
  followKeyboard()
  watchChat()
  catchUp()
  void clipBoardJumpCheck()
  watchNetwork((connected) => (connected ? catchUp() : imClient.drop()))
  watchApp({
    show: () => {
      void topPage.value?.tell('show')
      catchUp()
      // The phone may ask the person first.
      void clipBoardJumpCheck()
    },
    hide: () => void topPage.value?.tell('hide'),
    error: (error) => writeLog(0, 'App Error', error),
  })
  onEvent('onUserOnline', catchUp)
  // A sign-in that has ended is refused everything, until it is given up.
  onEvent('onUserOffline', catchUp)
  onEvent('onRetry', catchUp)
  // What a message tells may have changed the user; a tap on it leads to a page about that.
  onEvent('onPushMsg', () => void useUserSrv().loadUser())
  // Something is not as the page shows it: the page loads again, as whenever somebody comes back to it.
  const lookAgain = () => {
    void topPage.value?.tell('show')
    if (getToken()) void useUserSrv().loadUser()
  }
  onEvent('onRefused', lookAgain)
  onEvent('onOvertaken', lookAgain)
  acceptMouseAndKeys()
  void whenIdle(3000).then(() => {
    void prepareTexts()
    prefetchPages()
  })
}
