import { isLogin, toastThen, lostWrites, showToast } from '@/libs/core'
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
  toastThen('您当前的Kiv币不足，请充值', gotoKivbiPay, 500)
  return false
}

/** The last payment got no response. Its coins may be gone, and then a retry costs nothing more. */
let isUnclear = false

/**
 * Pays in coins for what a call brings: checks the balance, sends the call and lowers the shown balance. Returns
 * the result of the call, or false. After a failure it reloads the balance.
 */
export async function spendCoins<Result>(
  price: number,
  send: () => Promise<Result | false>,
): Promise<Result | false> {
  if (!isLogin()) return false
  const userSrv = useUserSrv()
  await userSrv.needUser()
  if (!isUnclear && !getMyKivBi(price)) return false
  const [wasUnclear, before] = [isUnclear, lostWrites()]
  const result = await send()
  isUnclear = !result && before !== lostWrites()
  if (!result) await userSrv.loadWallet()
  // The caller reports the success at once, so it doesn't wait for the balance.
  else if (wasUnclear) void userSrv.loadWallet()
  else userSrv.subKivBi(price)
  return result
}
