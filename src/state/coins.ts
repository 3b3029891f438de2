import { isLogin, leadOn, lostWrites, showToast } from '@/libs/core'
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
  leadOn('您当前的Kiv币不足，请充值', gotoKivbiPay, 500)
  return false
}

/** The last payment met no answer: its coins may be gone, and the next try may be the same one, which costs no more. */
let isUnclear = false

/**
 * Pays in coins for what a call brings: tests the balance, sends the call and lowers the shown balance. Gives
 * what the call gave, or false. When it failed, the balance loads anew.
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
  if (result && !wasUnclear) userSrv.subKivBi(price)
  else await userSrv.loadWallet()
  return result
}
