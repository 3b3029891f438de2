import { LEAST_BALANCE } from '@/areas/user/withdrawalFee'
import { dateStr } from '@/libs/core/dates'
import { addMoney, priceText } from '@/libs/core/money'
import type { CoinEntry, MoneyEntry, SentWallet, WalletMonth } from '@/state/userRecord'
import { area, page, refuse } from '../../core/area'
import { daysBack, seconds } from '../../core/clock'
import { beforeAccountDeletion, idOf, records } from '../../core/db'

/** Coins and money of the users. A balance is always the sum of the ledger's rows, so the two can't disagree. */
type Owned<Entry> = Entry & { userid: number }

const FAN = idOf('小满')
const FRIEND = idOf('一只栗子')
const STATION_HEAD = idOf('林夏应援站')

type Sample = [daysAgo: number, amount: number, remark: string]

const coinRow = (userid: number, coins: number, remark: string, stime = seconds()) => ({
  userid,
  gcoin: Math.max(coins, 0),
  scoin: Math.max(-coins, 0),
  remark,
  stime,
})

const samples = <Row>(
  rows: Sample[],
  make: (amount: number, remark: string, stime: number) => Row,
) => rows.map(([days, amount, remark], index) => make(amount, remark, daysBack(days, index + 1)))

const AUCTION = '竞拍「林夏演唱会前排手幅」'
const [DORMITORY, DEBUT] = ['「星河练习生 总决赛宿舍」', '「夏日新声 第一季出道位」']
const SECOND = '「夏日新声 第二季宿舍」'

/** Users who have placed bets on talent shows. */
const GUESSERS: [userid: number, ...rows: Sample[]][] = [
  [
    idOf('阿柚'),
    [1.8, -9, `竞猜${SECOND}`],
    [2, 21, `猜中${DEBUT}`],
    [7, -10, `竞猜${DEBUT}`],
    [20, 60, '追星周活动奖励'],
  ],
  [
    idOf('北北'),
    [0.9, -8, `竞猜${DORMITORY}`],
    [6.3, -15, `竞猜${DEBUT}`],
    [20, 60, '追星周活动奖励'],
  ],
  [idOf('青提'), [2, 10, `猜中${DEBUT}`], [5, -5, `竞猜${DEBUT}`], [20, 30, '追星周活动奖励']],
  [
    idOf('阿海'),
    [1.5, -4, `竞猜${DORMITORY}`],
    [8, -10, `竞猜${DEBUT}`],
    [20, 30, '追星周活动奖励'],
  ],
  [idOf('小林同学'), [0.2, -16, `竞猜${DORMITORY}`], [20, 30, '追星周活动奖励']],
]

/** Newest first. */
const ledger = records(() => ({
  coins: [
    ...samples(
      [
        [1.1, 5, '每日签到'],
        [2.1, 5, '每日签到'],
        [2.6, -30, '兑换技能卡'],
        [3.4, 66, '充值赠送'],
        [3.4, 660, 'Kiv币充值'],
        [9, -120, '会客厅送花'],
        [15, 1900, '生日应援季活动奖励'],
      ],
      (coins, remark, stime) => coinRow(FAN, coins, remark, stime),
    ),
    // Coins that these two users have bid in the sample auction.
    ...samples(
      [
        [0.1, -70, AUCTION],
        [0.4, -60, AUCTION],
        [0.8, -50, AUCTION],
        [12, 180, '追星周活动奖励'],
      ],
      (coins, remark, stime) => coinRow(FRIEND, coins, remark, stime),
    ),
    ...samples(
      [
        [0.3, -40, AUCTION],
        [0.7, -50, AUCTION],
        [12, 90, '追星周活动奖励'],
        [90, 300, '应援站认证奖励'],
      ],
      (coins, remark, stime) => coinRow(STATION_HEAD, coins, remark, stime),
    ),
    ...GUESSERS.flatMap(([userid, ...rows]) =>
      samples(rows, (coins, remark, stime) => coinRow(userid, coins, remark, stime)),
    ),
  ] as Owned<CoinEntry>[],
  money: samples(
    [
      [12, -20, '钱包提现'],
      [26, 60, '技能服务「应援海报设计」'],
      [36, 80, '集市出售「杂志内页写真 3 本」'],
    ],
    (amount, remark, stime) => ({ userid: FAN, amount, remark, stime }),
  ) as Owned<MoneyEntry>[],
}))

const of =
  (userid: number) =>
  <Row extends { userid: number }>(row: Row) =>
    row.userid === userid

const coinsOf = (userid: number) => ledger.coins.filter(of(userid))

/** A user's money transactions, grouped by month. */
function monthsOf(userid: number): WalletMonth[] {
  const rows = ledger.money.filter(of(userid))
  const month = ({ stime }: MoneyEntry) => dateStr(stime, 'Ym')
  return [...new Set(rows.map(month))].map((symd) => ({
    symd,
    datas: rows.filter((row) => month(row) === symd),
  }))
}

export function walletOf(userid: number): SentWallet {
  const rows = coinsOf(userid)
  const gained = rows.reduce((sum, { gcoin }) => sum + gcoin, 0)
  const spent = rows.reduce((sum, { scoin }) => sum + scoin, 0)
  const money = ledger.money.filter(of(userid)).map(({ amount }) => amount)
  return { last_coin: gained - spent, total_coin: gained, last_amount: addMoney(...money) }
}

/** Gives a user coins. The remark is shown in their ledger. */
export function creditCoins(userid: number, coins: number, remark: string) {
  ledger.coins.unshift(coinRow(userid, coins, remark))
}

/** Takes coins from a user. Refuses the request if they have too few. */
export function debitCoins(userid: number, coins: number, remark: string) {
  if (walletOf(userid).last_coin < coins) refuse('您当前的Kiv币不足，请充值')
  ledger.coins.unshift(coinRow(userid, -coins, remark))
}

/** Adds money (yuan) to a user's wallet. */
export function creditMoney(userid: number, amount: number, remark: string) {
  ledger.money.unshift({ userid, amount: addMoney(amount), remark, stime: seconds() })
}

/** Takes money (yuan) from a user's wallet. Refuses the request if the balance is too low. */
export function debitMoney(userid: number, amount: number, remark: string) {
  if (walletOf(userid).last_amount < amount) refuse('钱包余额不足')
  ledger.money.unshift({ userid, amount: -addMoney(amount), remark, stime: seconds() })
}

/** A smaller balance does not prevent the deletion, because the user has no way to withdraw it. */
beforeAccountDeletion(({ id }) => {
  const { last_amount: left } = walletOf(id)
  if (left >= LEAST_BALANCE) refuse(`您的钱包还有${priceText(left)}，请先提现再注销账号`)
})

area({
  '/user/wallet': ({ me }) => ({ wallet: walletOf(me.id) }),
  '/user/coins/detailv2': ({ me, body }) => ({ datas: page(coinsOf(me.id), body) }),
  '/skill/wallet/logger': ({ me, body }) => ({ list: page(monthsOf(me.id), body) }),
})
