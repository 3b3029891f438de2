import { isLogin, showToast } from '@/libs/core'
import { systemInfo } from '@/platform/device'
import { openPage } from '@/platform/pages'
import { useConfigSrv } from './configSrv'
import { useUserSrv } from './userSrv'

/** Opens the page that sells coins. */
export function gotoKivbiPay() {
  if (useConfigSrv().ioscheck && systemInfo().platform === 'ios') {
    showToast('IOS平台程序猿抓紧赶工中...')
  } else {
    openPage('/pages/other/kivbiPay')
  }
}

/**
 * Whether the user can pay a price in coins; when not, it leads to where they buy some. While the balance is
 * not known yet, the service decides.
 */
export function getMyKivBi(price: number): boolean {
  if (!isLogin()) return false
  const balance = useUserSrv().mine.wallet?.last_coin
  if (balance === undefined || Number(balance) >= price) return true
  showToast('您当前的Kiv币不足，请充值')
  setTimeout(gotoKivbiPay, 500)
  return false
}
