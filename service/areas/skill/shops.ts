/*
 * Handles the requests by which users open a shop, edit it, take it down or move it up the market,
 * and gives staff a desk to approve new ones. The handlers work on the shared skill records and
 * refuse bad input by throwing, so checks come before changes. A new shop waits until staff list
 * it. After that its owner can take it down, and the next save lists it again.
 */
import { LISTED, TAKEN_DOWN, WAITING, type ServiceItem } from '@/areas/skill/skillRecord'
import { toCents } from '@/libs/core/money'
import { plainText } from '@/libs/plainText'
import {
  area,
  number,
  refuse,
  refuseAccess,
  rowsOf,
  text,
  uploadOf,
  uploadsOf,
  typedText,
  type Body,
} from '../../core/area'
import { seconds } from '../../core/clock'
import { config } from '../../core/config'
import { nextId, onAccountDeletion, publicProfile } from '../../core/db'
import { onCorrectedForm, sameRows } from '../../core/once'
import { addDesk } from '../../core/operator'
import { sendNotice } from '../user/notices'
import { CONSOLE, findShop, shopOfUser, skill, type Shop } from './skill'

/** Requests for opening a service shop and editing its services. */

/** Reads a price in yuan, rounded to the cent. */
export function priceOf(value: unknown): number {
  const price = toCents(number(value)) / 100
  // The range applies to the rounded price, so 99999.004 passes as 99999. NaN fails both
  // comparisons and is refused too.
  return price >= 0.01 && price <= 99999 ? price : refuse('价格应该在0.01-99999之间')
}

export const categoryOf = (value: unknown): number =>
  number(value) && config.skill.tags[number(value)] ? number(value) : refuse('请选择类型')

/** Reads the texts and pictures of a service, shop or task. The names are those of the text fields in its form. */
export function describe(body: Body, titleName = '标题', descName = '描述') {
  // A missing picture passes as an empty value, so a caller that requires one has to check the
  // result, as the handler for shops does.
  return {
    title: typedText(body.title, 50, titleName),
    desc: typedText(body.desc, 5000, descName),
    ads: text(body.ads) && uploadOf(body.ads, '请重新上传图片'),
    thumbs: uploadsOf(body.thumbs),
  }
}

/**
 * The result has no id or idstr, so assigning it to an existing service can't change either. The
 * title is part of the name given for the description, which tells the user which of several
 * services is too long.
 */
function serviceOf(sent: Body): Omit<ServiceItem, 'id' | 'idstr'> {
  const service = {
    ...describe(sent, '技能服务', `「${text(sent.title)}」的服务描述`),
    ostype: categoryOf(sent.ostype),
    price: priceOf(sent.price),
    status: number(sent.status) ? 1 : 0,
  }
  if (!service.title) refuse('请填写技能服务名称')
  if (!service.desc) refuse('请填写服务描述')
  return service
}

/**
 * Adds and updates services. Services that are missing in the request stay: they are deleted by a request of their own.
 */
function saveServices(shop: Shop, sent: Body[]) {
  // All rows are read before the first change. If the third row is refused, the first two haven't
  // been saved either. An id must belong to this shop, and 0 stands for a new service.
  const offered = sent.map((row) => {
    const known = shop.services.find(({ id }) => id === number(row.id))
    if (number(row.id) && !known) refuse('该服务不存在')
    return { known, service: serviceOf(row) }
  })
  for (const { known, service } of offered) {
    const idstr = crypto.randomUUID().slice(0, 13)
    if (known) Object.assign(known, service)
    else shop.services.push({ ...service, id: nextId('skillService'), idstr })
  }
}

const newShop = (userid: number): Shop => ({
  id: nextId('skillShop'),
  idstr: crypto.randomUUID().slice(0, 13),
  userid,
  status: WAITING,
  title: '',
  ads: '',
  thumbs: [],
  desc: '',
  price: 0,
  stime: seconds(),
  top: seconds(),
  services: [],
})

/** Returns the requested shop if it is the user's own. */
function ownShop(userid: number, id: unknown): Shop {
  const shop = shopOfUser(userid)
  return shop && shop.id === number(id) ? shop : refuseAccess()
}

/** Response to a saved shop. */
const stored = ({ id, status, services }: Shop) => ({
  id,
  status,
  services: services.map((service) => service.id),
})

function changeShop(made: Body, body: Body) {
  const { rows: services, rest } = sameRows(body.services, made.services)
  // The id turns the repeated form into an edit of the shop already made, which would otherwise be
  // refused as a second one.
  return {
    fields: { id: made.id, services },
    finish() {
      const shop = findShop(number(made.id))!
      // Saving keeps services that are missing in the form, so those left over from the first
      // attempt are removed here.
      shop.services = shop.services.filter(({ id }) => !rest.includes(id))
      return stored(shop)
    },
  }
}

onCorrectedForm({ '/skill/doMerchant': changeShop })

area({
  '/skill/doMerchant': ({ me, body }) => {
    if (!me.phone) refuse('请先绑定手机号')
    // Lookups by user return the first match, so a user may have only one shop.
    if (!number(body.id) && shopOfUser(me.id)) refuse('您已有技能店铺，请在原店铺中编辑')
    // The form returns the description as it was sent: as HTML.
    const described = describe({ ...body, desc: plainText(text(body.desc)) }, '店铺名')
    if (!described.ads) refuse('请上传封面图')
    if (!described.title) refuse('请填写标题名称')
    const sent = rowsOf(body.services)
    if (!sent.length) refuse('请添加技能服务')

    // A new shop joins the records only after its services have been accepted, so a refusal leaves
    // no empty shop behind.
    const shop = number(body.id) ? ownShop(me.id, body.id) : newShop(me.id)
    saveServices(shop, sent)
    Object.assign(shop, described)
    // A waiting shop keeps its state here, so that editing can't replace the approval by staff.
    if (shop.status === TAKEN_DOWN) shop.status = LISTED
    if (!skill.shops.includes(shop)) skill.shops.unshift(shop)
    return stored(shop)
  },

  '/skill/delService': ({ me, body }) => {
    const shop = ownShop(me.id, body.merchantid)
    const service = shop.services.find(({ id }) => id === number(body.id)) ?? refuse('该服务不存在')
    shop.services = shop.services.filter((row) => row !== service)
    // findService also searches the removed services. The copy gets status 0, as it is no longer
    // on offer.
    skill.removed.push({ shop, service: { ...service, status: 0 } })
  },

  '/skill/service/status': ({ me, body }) => {
    const shop = ownShop(me.id, body.merchantid)
    // Only a listed shop can be taken down. If a waiting one could be, its next save would list it
    // without approval.
    if (number(body.status) !== TAKEN_DOWN || shop.status !== LISTED) refuse('该店铺未上架')
    shop.status = TAKEN_DOWN
  },

  '/skill/reflushService': ({ me, body }) => {
    const shop = ownShop(me.id, body.id)
    if (shop.status !== LISTED) refuse('该店铺未上架')
    shop.top = seconds()
  },
})

/** Closes the shop of a deleted account. */
onAccountDeletion(({ id }) => {
  const shop = shopOfUser(id)
  // The shop stays in the records, so its services can still be found for existing jobs.
  if (shop) shop.status = TAKEN_DOWN
})

const states = { [WAITING]: '待审核', [LISTED]: '已上架', [TAKEN_DOWN]: '已下架' }

addDesk('skillShops', {
  title: '技能店铺',
  rows: () =>
    skill.shops.map(({ id, userid, title, services, status }) => ({
      id,
      text: [publicProfile(userid).nick, title, `${services.length}项服务`, states[status]].join(
        ' · ',
      ),
      actions: status === WAITING ? ['上架'] : [],
    })),
  actions: {
    上架: ({ id }) => {
      const shop = findShop(Number(id))
      // A second press or an unknown id ends here, so the owner gets one notice and top isn't
      // moved again.
      if (shop?.status !== WAITING) return
      // Setting top puts the shop first in the market from its approval, however long it has
      // waited.
      Object.assign(shop, { status: LISTED, top: seconds() })
      sendNotice(shop.userid, '技能店铺已上架', `「${shop.title}」已通过审核`, CONSOLE)
    },
  },
})
