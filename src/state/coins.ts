import { isLogin, retriedWrites, showToast, toastThen, unansweredWrites } from '@/libs/core'
import { isRepeatable } from '@/libs/core/once'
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

interface Payment {
  userid?: number
  price: number
  /** Time by `performance.now()`. */
  sent: number
}

/**
 * Payments without a response. The service may have taken the coins. A retry then costs nothing, so it must not fail
 * because of the lower balance.
 */
let unclear: Payment[] = []

/** Returns the payment that a retry with this price would repeat. */
const findUnclear = (price: number, userid = useUserSrv().mine.id) =>
  unclear.find(
    (payment) => payment.userid === userid && payment.price === price && isRepeatable(payment),
  )

/**
 * Returns whether the user can pay a price in coins. If they can't, it opens the page that sells coins. While the
 * balance is unknown, and for a retry, it returns true and leaves the decision to the service.
 */
export function getMyKivBi(price: number): boolean {
  if (!isLogin()) return false
  const balance = useUserSrv().mine.wallet?.last_coin
  if (balance === undefined || Number(balance) >= price || findUnclear(price)) return true
  toastThen('您当前的Kiv币不足，请充值', gotoKivbiPay, 500)
  return false
}

/**
 * Sends a request that costs coins. Checks the balance first, and lowers the shown balance after a success. Returns the
 * result of `send`, or false. After a failure it reloads the balance.
 */
export async function spendCoins<Result>(
  price: number,
  send: () => Promise<Result | false>,
): Promise<Result | false> {
  const userSrv = useUserSrv()
  if (!isLogin() || !(await userSrv.hasUser()) || !getMyKivBi(price)) return false
  const [userid, sent] = [userSrv.mine.id, performance.now()]
  const [lost, retried] = [unansweredWrites(), retriedWrites()]
  const result = await send()
  const isRetry = retried !== retriedWrites()
  // After a restart of the app, only the retry shows that there was an earlier payment.
  const wasUnclear = isRetry || unclear.length > 0
  // Only a retry settles an earlier payment, because another one may have the same price.
  const repeated = isRetry ? findUnclear(price, userid) : undefined
  unclear = unclear.filter((payment) => payment !== repeated && isRepeatable(payment))
  if (!result && lost !== unansweredWrites()) unclear.push({ userid, price, sent })
  // The screen reports the result, and no error page may cover it because the balance fails to load.
  const reload = () => userSrv.loadWallet({ handlesFailure: true })
  if (!result) await reload()
  // Don't wait for the balance: the caller reports the success at once.
  else if (wasUnclear) void reload()
  else userSrv.subKivBi(price)
  return result
}
