import { APIPATH } from '@/libs/config'
import { ask, showObstacle, showRefusal, succeeded, type Amount } from '@/libs/core'

/**
 * Requests a withdrawal from the wallet. Without a response it may have succeeded, so the message sends the user to the
 * list of withdrawals.
 */
export async function walletDeposit(body: {
  amount: Amount
  remark: string
  vcardid: number
}): Promise<boolean> {
  const reply = await ask(APIPATH.wallet_deposit, body, { handlesFailure: true, isWrite: true })
  if (succeeded(reply)) return true
  if (reply === undefined) showObstacle('网络抖动了一下,请先查看提现记录')
  else showRefusal(reply, '网络抖动了一下,请重试.')
  return false
}
