import { systemInfo } from '@/platform/device'
import { openPage } from '@/platform/pages'
import { showToast } from './messages'
import { deduction, type Amount, type DiscountCard } from './money'
import { getStore } from './store'
import { isLogin } from './token'

/** What a discount card takes off; without a card given, the one chosen for the next payment. */
export function cardDeduction(amount: Amount, card?: DiscountCard | null): number {
  return deduction(amount, card ?? getStore()?.squareSrv.setCard)
}

/** Opens the page that sells coins. */
export function gotoKivbiPay() {
  if (getStore()?.configSrv.ioscheck && systemInfo().platform === 'ios') {
    showToast('IOS平台程序猿抓紧赶工中...')
  } else {
    openPage('/pages/other/kivbiPay')
  }
}

/** Whether the user can pay a price in coins; when not, it leads to where they buy some. */
export function getMyKivBi(price: number): boolean {
  if (!isLogin()) return false
  const balance = Number(getStore()?.userSrv.mine.wallet?.last_coin ?? 0)
  if (balance >= price) return true
  showToast('您当前的Kiv币不足，请充值')
  setTimeout(gotoKivbiPay, 500)
  return false
}
