import { APIPATH } from '@/libs/config'
import { ask, showRefusal, succeeded, type Amount } from '@/libs/core'

/** Asks for money out of the wallet. Without an answer it stays silent: it may have been made. */
export async function walletDeposit(body: {
  amount: Amount
  remark: string
  vcardid: number
}): Promise<boolean> {
  const reply = await ask(APIPATH.wallet_deposit, body)
  if (succeeded(reply)) return true
  if (reply) showRefusal(reply)
  return false
}
