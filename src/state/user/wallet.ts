import { APIPATH } from '@/libs/config'
import { ask, succeeded, type CallOptions } from '@/libs/core'
import type { PagingArgs } from '../defineModule'
import { definePart } from '../part'
import {
  toWallet,
  toWalletMonth,
  type CoinEntry,
  type SentWallet,
  type Wallet,
  type WalletMonth,
  type Withdrawal,
} from '../userRecord'
import { profile } from './profile'

/** Coins and money of the user. The balances are part of the user record. */
export const wallet = definePart(
  () => ({
    /** Income and expenses by month. */
    logger: [] as WalletMonth[],
    deposits: [] as Withdrawal[],
    coinlogs: [] as CoinEntry[],
  }),
  {
    setWallet(wallet?: Wallet) {
      if (wallet && this.mine.id) this.mine.wallet = wallet
    },

    addKivBi(coins: number) {
      const { wallet } = this.mine
      if (!wallet) return
      wallet.last_coin += coins
      wallet.total_coin += coins
    },

    subKivBi(coins: number) {
      const { wallet } = this.mine
      if (wallet) wallet.last_coin -= coins
    },

    /** Loads the balances. Returns whether it succeeded. */
    async loadWallet(options?: CallOptions): Promise<boolean> {
      const reply = await ask<{ wallet: SentWallet }>(APIPATH.user_wallet, {}, options)
      if (!succeeded(reply) || !reply.wallet) return false
      this.setWallet(toWallet(reply.wallet))
      return true
    },

    loadCoins(args: PagingArgs) {
      return this.loadRows('coinlogs', APIPATH.user_coin_detail, args, { from: 'datas' })
    },

    loadWalletLogger(args: PagingArgs) {
      return this.loadRows('logger', APIPATH.wallet_logger, args, { shape: toWalletMonth })
    },

    loadWalletDeposits(args: PagingArgs) {
      return this.loadRows('deposits', APIPATH.wallet_dolist, args)
    },
  },
  profile,
)
