/*
 * Builds the figures that a station sees about its own project and stores two kinds of decisions:
 * the address switch and the balances of prepaid goods. Requests look the project up with
 * ownProject, and those that change it also pass the right F004. Submitting balances moves
 * prepaidState from 1 to 2, after which a second submission is refused.
 */
import type { LaunchedProject } from '@/areas/funding/consoleRecord'
import { DAY } from '@/libs/core/dates'
import { queryStr } from '@/libs/core/texts'
import { area, moneyOf, number, refuse, text, type Body, type Call } from '../../core/area'
import { seconds } from '../../core/clock'
import { walletOf } from '../user/wallet'
import { askForBalances } from './balances'
import {
  donationOf,
  joinCountOf,
  ownProject,
  payerOf,
  piecesOf,
  type StoredProject,
} from './projects'
import { SALES_LIST } from './refunds'

/** A station's view of its own project, and its decisions about it. */

/** Returns 0 without deposit goods, 1 until their balances are set, and 2 afterwards. */
const prepaidState = ({ goods, balanced }: StoredProject) =>
  goods.some(({ isprepaid }) => isprepaid) ? (balanced ? 2 : 1) : 0

function toLaunched(project: StoredProject, { origin, token }: Call): LaunchedProject {
  const { id, title, ads, ostype, status, memo, reserve, deposit, privacy, cryptcode } = project
  const { pkgroup = '' } = project
  // Days until the end, as a fraction. With 36 hours left it is 1.5, so lstday is 2 and ostday is
  // 1; 12 hours after the end it is -0.5, so lstday is 0 and ostday is -1.
  const left = (project.expire - seconds()) / DAY
  return {
    id,
    title,
    ads,
    ostype,
    status,
    memo,
    reserve,
    deposit,
    privacy,
    cryptcode,
    pkgroup,
    isopen: reserve ? 1 : 0,
    isupdate: left > 0 ? 1 : 0,
    iswithdraw: 0,
    lstday: Math.max(Math.ceil(left), 0),
    ostday: Math.floor(left),
    donation: donationOf(project),
    value: piecesOf(project),
    joinstat: joinCountOf(project),
    coins: walletOf(payerOf(project)).last_coin,
    isprepaid: prepaidState(project),
    goods: project.goods.map(({ id, name, price, isprepaid, bprice }) => ({
      id,
      name,
      price,
      isprepaid,
      bprice,
    })),
    isaddressv2: project.isaddress,
    isaddress: project.chaddress,
    export: `${origin}${SALES_LIST}?${queryStr({ s: id, __sid: token })}`,
  }
}

area({
  '/idols/mine/status': (call) => ({
    datas: toLaunched(ownProject(call.me, call.body.id), call),
  }),

  '/idols/mine/isaddress': ({ me, body }) => {
    ownProject(me, body.yyaid, 'F004').chaddress = number(body.chaddress) ? 1 : 0
  },

  '/idols/mine/setprepaied': ({ me, body }) => {
    const project = ownProject(me, body.id, 'F004')
    if (prepaidState(project) !== 1) refuse('定金补款已经提交')
    if (project.expire - seconds() > DAY) refuse('只能在活动结束后提交')
    const sent = (body.goods ?? {}) as Body
    const balances = project.goods
      .filter(({ isprepaid }) => isprepaid)
      .map((goods) => {
        // A blank or missing entry is refused instead of being read as zero, so the station has to
        // state explicitly that nothing more is due.
        if (!text(sent[goods.id]).trim()) refuse('请填写补款金额，若无需补款请填0')
        return { goods, bprice: moneyOf(sent[goods.id], `「${goods.name}」的补款金额`) }
      })
    // Prices are written only after every entry has been read, so a refusal at the second item
    // can't leave the first one changed.
    for (const { goods, bprice } of balances) goods.bprice = bprice
    project.balanced = true
    askForBalances(project)
  },
})
