import { isLogin, showToast, toastThen } from '@/libs/core'
import { getUnansweredCoins, withPrice } from '@/libs/core/once'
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
 * Returns whether the user can pay a price in coins. If they can't, it opens the page that sells coins. Returns true if
 * only the service knows the balance: before the user has loaded, and if a payment without a response may have lowered
 * it by the missing coins. The retry of that payment costs nothing.
 */
export function getMyKivBi(price: number): boolean {
  if (!isLogin()) return false
  const balance = useUserSrv().mine.wallet?.last_coin
  if (balance === undefined || Number(balance) + getUnansweredCoins() >= price) return true
  toastThen('您当前的Kiv币不足，请充值', gotoKivbiPay, 500)
  return false
}

/**
 * Sends a write that costs coins. Checks the balance first, and lowers the shown balance after a success. Returns the
 * result of `send`, or false. After a failure it reloads the balance.
 */
export async function spendCoins<Result>(
  price: number,
  send: () => Promise<Result | false>,
): Promise<Result | false> {
  const userSrv = useUserSrv()
  if (!isLogin() || !(await userSrv.hasUser()) || !getMyKivBi(price)) return false
  const mayBeRetry = getUnansweredCoins() > 0
  const result = await withPrice(price, send)
  // The screen reports the result, and no error page may cover it because the balance fails to load.
  const reload = () => userSrv.loadWallet({ handlesFailure: true })
  if (!result) await reload()
  // Don't wait for the balance: the caller reports the success at once.
  else if (mayBeRetry) void reload()
  else userSrv.subKivBi(price)
  return result
}
