import type { Withdrawal } from '@/state/userRecord'
import { area, moneyOf, page, refuse } from '../../core/area'
import { config } from '../../core/config'
import { payoutOf } from './profiles'
import { creditMoney, debitMoney, walletOf } from './wallet'
import { onWithdrawals, openWithdrawal, remarkOf, withdrawalsOf } from './withdrawals'

/** Withdrawals from the wallets. */

onWithdrawals('wallet', {
  failed: ({ userid, amount }) => creditMoney(userid, amount, '提现失败退回'),
})

area({
  '/skill/wallet/deposit': (call) => {
    const { me, body } = call
    const amount = moneyOf(body.amount, '提现金额')
    if (!amount) refuse('提现金额必须大于0')
    const { alipay, aliname } = payoutOf(me)
    if (!alipay) refuse('请先绑定提现支付宝')
    if (walletOf(me.id).last_amount < amount) refuse('钱包余额不足')
    openWithdrawal(call, {
      source: 'wallet',
      refid: me.id,
      amount,
      ratio: config.ratio.wallet_ratio,
      alipay,
      aliname,
    })
    debitMoney(me.id, amount, '钱包提现')
  },

  '/skill/wallet/dolist': ({ me, body }) => ({
    list: page(withdrawalsOf('wallet', me.id), body).map((row): Withdrawal => ({
      addtime: row.stime,
      amount: row.amount,
      servicefee: row.servicefee,
      status: row.status,
      remark: remarkOf(row),
    })),
  }),
})
