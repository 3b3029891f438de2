/*
 * Turns a request for a project into an order, and the paid order into a donation. The build
 * handler checks shares, star and target before it passes the order on; the hook for paid orders
 * then records the donation. What the later steps need, anonymity and the target of the thank-you
 * gift, travels in the order's note. The staff desk reads the same note and lists an order until
 * it is marked as thanked.
 */
import { KIND, MOST_REMARK, PAID } from '@/areas/order/orderRecord'
import { CERTIFICATE } from '@/areas/charity/charityRecord'
import type { Address } from '@/state/userRecord'
import { timesMoney } from '@/libs/core/money'
import { placeText } from '@/libs/placeText'
import { USAGE } from '@/state/squareRecord'
import {
  area,
  number,
  refuse,
  rowsOf,
  text,
  typedText,
  type Body,
  type Call,
} from '../../core/area'
import { publicProfile } from '../../core/db'
import { addDesk } from '../../core/operator'
import { buildOrder, changeOrder, onOrders, ordersOfKind, type Order } from '../order/orders'
import { starOf } from '../star/stars'
import { labelOf, chosenAddress } from '../user/addresses'
import { config, hasPrice, projectOf, type Project } from './catalogue'
import { recordDonation } from './donations'
import { giftTo } from './gifts'

/** Donations to a project through the app. */

onOrders(KIND.CHARITY, {
  // Repeats the checks made when the order was built, with the order's own number of shares, since
  // a project may have been paused in between. Only the refusal matters, so the number is dropped.
  requirePayable: ({ refid, items }) => void sharesOf(projectOf(refid), { nums: items[0]!.nums }),
  // The donation keeps the order itself instead of a sum. Its amount is derived from the order, so
  // a refund takes it out of the rankings without a further step here.
  paid: (order) =>
    recordDonation({
      ...giftTo(projectOf(order.refid)),
      userid: order.userid,
      starid: order.starid,
      orders: [order],
      anonymous: isAnonymous(order),
    }),
})

const isAnonymous = ({ note }: Order) => !!note?.anonymous

/** Returns the number of shares. Refuses the donation if the project doesn't accept it. */
function sharesOf(project: Project, { nums }: Body): number {
  // The state of the project is checked before the number. With a minimum of 5, both 1.5 and 4 are
  // refused, but with different messages.
  const shares = number(nums)
  if (!project.isoperate) refuse('该公益项目已暂停')
  if (!hasPrice(project)) refuse('该公益项目的预算需要协商')
  if (!Number.isInteger(shares) || shares < 1) refuse('请填写捐赠数量')
  if (shares < project.minsize) refuse(`该公益最低${project.minsize}份起预定.`)
  return shares
}

type Target = { email: string } | Address

/** Returns where the thank-you gift is sent: to an email address or to a postal address. */
function targetOf({ gyfeedback }: Project, call: Call): Target {
  // Only a certificate goes by email; any other thank-you gift needs a postal address.
  if (gyfeedback !== CERTIFICATE) return chosenAddress(call)
  const email = text(call.body.email).trim()
  return email ? { email } : refuse('请填写邮箱地址')
}

function targetText(target: Target): string {
  if ('email' in target) return target.email
  return `${target.name} ${target.tel} ${placeText(labelOf(target))}`
}

/** Returns the donations whose thank-you gift hasn't been sent yet. */
const unthanked = () =>
  ordersOfKind(KIND.CHARITY).filter(
    ({ status, note }) => status === PAID && note?.target && !note.thanked,
  )

addDesk('thanks', {
  title: '公益回馈',
  rows: () =>
    unthanked().map(({ id, refid, userid, note }) => {
      const { title, gyfeedback } = projectOf(refid)
      // Relies on the project's kind of gift being in the configuration. Without a match, the `!`
      // would hide an undefined value and reading the name would fail for the whole desk.
      const gift = config.gyfeedback.find((row) => row.id === gyfeedback)!.name
      const target = targetText(note!.target as Target)
      const text = [gift, title, publicProfile(userid).nick, target].join(' · ')
      return { id, text, actions: ['已寄出'] }
    }),
  actions: {
    已寄出({ id }) {
      // Searches the unthanked orders again, so repeating the action on the same order changes
      // nothing. The id arrives as a string.
      const order = unthanked().find((row) => row.id === Number(id))
      // Spreads the old note, so the new one still holds the target and the anonymity.
      if (order) changeOrder(order, { note: { ...order.note, thanked: true } })
    },
  },
})

area({
  '/benefit/order/build': (call) => {
    const { items, starid, anonymous } = call.body
    // Only the first line of the order is used, since an order pays for one project.
    const [line = {}] = rowsOf(items)
    const project = projectOf(number(line.id))
    const nums = sharesOf(project, line)
    const star = starOf(starid, '请选择关联明星')
    const { id, title, ads, price } = project
    // The amount is computed from the catalogue's price, not taken from the order line: 3 shares
    // at 20 yuan make 60. `targetOf` runs while the arguments are put together, so a missing email
    // address or postal address is refused before an order exists.
    return buildOrder(call, {
      optype: KIND.CHARITY,
      usage: USAGE.CHARITY,
      title,
      refid: id,
      starid: star.id,
      funds: true,
      items: [{ itemid: id, name: title, ads, nums, amount: timesMoney(price, nums) }],
      remark: typedText(line.remark, MOST_REMARK, '捐赠备注'),
      feeRatio: config.ratiofee,
      note: { anonymous: !!number(anonymous), target: targetOf(project, call) },
    })
  },
})
