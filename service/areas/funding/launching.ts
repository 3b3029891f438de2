import {
  BATTLE,
  GOODS,
  IN_REVIEW,
  ONLINE,
  REFUSED,
  UNLIMITED,
  type ProjectKind,
} from '@/areas/funding/projectRecord'
import { idolsStatus } from '@/libs/constants'
import { DAY } from '@/libs/core/dates'
import {
  area,
  countOf,
  moneyOf,
  number,
  refuse,
  rowsOf,
  text,
  timeOf,
  type Body,
  type Call,
  uploadOf,
  uploadsOf,
  typedText,
} from '../../core/area'
import { seconds } from '../../core/clock'
import { edit } from '../../core/edits'
import { onCorrectedForm, sameRows } from '../../core/once'
import { addDesk } from '../../core/operator'
import {
  CERTIFIED,
  requireStation,
  REFUSED as STATION_REFUSED,
  stationById,
  usersWithRight,
} from '../station/stations'
import { sendNotice } from '../user/notices'
import {
  funding,
  joinCountOf,
  ownProject,
  projectOf,
  soldOf,
  type StoredGoods,
  type StoredProject,
} from './projects'
import { newGoods, newProject } from './samples'

/** Launching, changing and reviewing projects. The service checks everything that the forms don't. */

export const flag = (value: unknown) => (number(value) ? 1 : 0)

/** Reads the fields that all forms share. */
function commonFields(body: Body) {
  const title = typedText(body.title, 100, '标题') || refuse('请填写活动标题')
  const ads = uploadOf(body.ads, '请上传活动宣传图')
  const remarks = rowsOf(body.remarks).map((row, index) => ({
    name: typedText(row.name, 50, `自定义${index + 1}`),
    isempty: flag(row.isempty),
  }))
  return {
    title,
    ads,
    desc: typedText(body.desc, 5000, '简介'),
    attachs: { thumbs: uploadsOf(body.thumbs) },
    start: timeOf(body.start),
    expire: timeOf(body.expire),
    privacy: flag(body.privacy),
    cryptcode: text(body.cryptcode),
    ishidden: flag(body.ishidden),
    isshowsales: flag(body.isshowsales),
    issurpass: flag(body.issurpass),
    isremark: flag(body.isremark),
    remarks,
  }
}

export function goodsRow(row: Body, before?: StoredGoods, sold = 0): StoredGoods {
  const name = typedText(row.name, 100, '商品名称') || refuse('寄卖商品名称不能为空')
  const price = moneyOf(row.price, `「${name}」的价格`)
  const quantity = countOf(row.store, `「${name}」的库存`)
  if (price < 0.01 || price > 99999) refuse('价格应在0.01-99999之间')
  if (quantity < 1 || quantity > UNLIMITED) refuse('库存数量应在1-99999之间')
  if (quantity < sold) refuse(`「${name}」已售出${sold}件，库存不能更少`)
  const isvirtual = flag(row.isvirtual)
  const data = typedText(row.data, 100_000, `「${name}」的虚拟商品信息`)
  if (isvirtual && !data) refuse('请输入虚拟商品信息')
  const fields = {
    name,
    price,
    quantity,
    icon: uploadOf(row.icon, '请上传寄卖物品图片哟'),
    memo: typedText(row.memo, 500, `「${name}」的商品描述`),
    maxbuy: countOf(row.maxbuy, `「${name}」的限购`),
    issurpass: flag(row.issurpass),
    isprepaid: flag(row.isprepaid),
    isvirtual,
    isonlyone: flag(row.isonlyone),
    data,
  }
  if (!before) return newGoods(fields)
  // Goods that somebody has bought keep their name, price and picture.
  const isSame = name === before.name && price === before.price && fields.icon === before.icon
  if (sold && !isSame)
    refuse(`「${before.name}」已有人购买，名称、价格和图片不能修改，请重新打开后修改`)
  return { ...before, ...fields }
}

/**
 * Reads the goods of a form. Stored goods that aren't in the form stay, and once the project is online, some fields of
 * stored goods are fixed.
 */
function goodsRows(sent: unknown, before?: StoredProject): StoredGoods[] {
  const sold = before ? soldOf(before) : {}
  const rows = rowsOf(sent).map((row) => {
    const stored = before?.goods.find(({ id }) => id === number(row.id))
    const fresh = goodsRow(row, stored, stored && sold[stored.id])
    if (!stored && fresh.isprepaid && before?.balanced) {
      refuse('定金补款已提交，不能再添加定金商品')
    }
    if (!stored || before?.status !== ONLINE) return fresh
    const { isprepaid, isvirtual, isonlyone, data } = stored
    return { ...fresh, isprepaid, isvirtual, isonlyone, data }
  })
  const kept = (before?.goods ?? []).filter(({ id }) => !rows.some((row) => row.id === id))
  const goods = [...kept, ...rows]
  return goods.length ? goods : refuse('请添加商品')
}

/** Reads the fields of projects that sell goods. */
export function saleFields({ body }: Call, before?: StoredProject): Partial<StoredProject> {
  const isOnline = before?.status === ONLINE
  return {
    ...(!isOnline && {
      isaddress: flag(body.isaddress),
      postage: moneyOf(body.postfee, '邮费'),
      remtepostage: moneyOf(body.remtepostage, '邮费'),
    }),
    amount: moneyOf(body.amount, '目标金额'),
    goods: goodsRows(body.goods, before),
  }
}

type FormReader = (call: Call, before?: StoredProject) => Partial<StoredProject>
/** Projects for a day of the splash screen have their own form. */
type FormKind = ProjectKind | 'splash'
const forms = new Map<FormKind, FormReader>()

/** Registers how the additional fields of a kind are read. */
export const onLaunch = (kind: FormKind, read: FormReader) => void forms.set(kind, read)

onLaunch(GOODS, saleFields)

export type Term = Pick<StoredProject, 'start' | 'expire'>

/** Forms have no seconds. */
export const isSameMinute = (one: number, other: number) =>
  Math.floor(one / 60) === Math.floor(other / 60)

/**
 * Returns the term of a project. A project that has begun keeps its start. The end must be in the future, so that a
 * wrong date can't end the project at once.
 */
export function termOf({ start: wanted, expire }: Term, before?: StoredProject): Term {
  const hasBegun = before?.status === ONLINE && before.start <= seconds()
  const isNew = !before || !isSameMinute(wanted, before.start)
  if (hasBegun && isNew) refuse('活动已经开始，开始时间不能修改，请重新打开后修改')
  // The charts of a project have a value for each day since its start.
  if (isNew && wanted < seconds() - 365 * DAY) refuse('活动开始时间不能早于一年前')
  const start = hasBegun ? before.start : wanted
  if (expire <= start) refuse('活动结束时间应晚于开始时间')
  if (expire <= seconds()) refuse('活动结束时间应晚于当前时间')
  return { start, expire }
}

/** Title and picture are fixed once somebody has joined, because supporters recognise the project by them. */
function requireSameFace(
  { title, ads }: Pick<StoredProject, 'title' | 'ads'>,
  before: StoredProject,
) {
  const isSame = title === before.title && ads === before.ads
  if (!isSame && joinCountOf(before)) refuse('已有人参与，标题和宣传图不能修改，请重新打开后修改')
}

function readForm(call: Call, before?: StoredProject): Partial<StoredProject> {
  const ostype = (before?.ostype ?? number(call.body.ostype)) as ProjectKind
  const reserve = before ? before.reserve : text(call.body.reserve)
  const read = forms.get(reserve ? 'splash' : ostype) ?? refuse('不支持该活动类型')
  const common = commonFields(call.body)
  if (before) requireSameFace(common, before)
  const form = { ostype, ...common, ...read(call, before) }
  return { ...form, ...termOf(form, before) }
}

const stored = ({ id, goods }: StoredProject) => ({ id, goods: goods.map((row) => row.id) })

function changeStored(made: Body, body: Body) {
  const { rows: goods, rest } = sameRows(body.goods, made.goods)
  return {
    fields: { id: made.id, goods },
    finish() {
      const project = projectOf(made.id)
      const sold = soldOf(project)
      project.goods = project.goods.filter(({ id }) => sold[id] || !rest.includes(id))
      return stored(project)
    },
  }
}

onCorrectedForm({ '/idols/apply': changeStored, '/idols/editinfo': changeStored })

area({
  '/idols/apply': (call) => {
    const { me, body } = call
    if (!number(body.id)) {
      const { id: sid, status } = requireStation(me.id, 'F004')
      if (status === STATION_REFUSED) refuse('您的应援站认证未通过，请修改后重新提交')
      const project = newProject({ sid, launcher: me.id, ...readForm(call) })
      funding.projects.unshift(project)
      return stored(project)
    }
    const project = ownProject(call.me, body.id, 'F004')
    if (project.status === ONLINE) refuse('活动已上线，请重新打开后修改')
    edit('project', project.id, call, () =>
      Object.assign(project, readForm(call, project), { status: IN_REVIEW, memo: '' }),
    )
    return stored(project)
  },

  '/idols/editinfo': (call) => {
    const project = ownProject(call.me, call.body.id, 'F004')
    if (project.status !== ONLINE) refuse('活动还未上线')
    if (project.expire <= seconds()) refuse('该活动已经结束，不再允许修改任何内容')
    edit('project', project.id, call, () => Object.assign(project, readForm(call, project)))
    return stored(project)
  },

  '/idols/mine/delete': (call) => {
    const project = ownProject(call.me, call.body.yyaid, 'F004')
    const id = number(call.body.id)
    // Projects of all other kinds have exactly one item.
    const hasList = [GOODS, BATTLE].includes(project.ostype) && !project.reserve
    if (!hasList) refuse('该活动的商品无法删除')
    if (project.status === ONLINE) refuse('活动已上线，商品无法删除')
    if (soldOf(project)[id]) refuse('商品已有人购买，无法删除')
    edit('project', project.id, call, () => {
      project.goods = project.goods.filter((row) => row.id !== id)
    })
  },
})

/** Notifies the members who launch and edit the projects of a station. */
export function notifyLaunchers({ id, sid }: StoredProject, title: string, msg: string) {
  for (const userid of usersWithRight('F004', stationById(sid))) {
    sendNotice(userid, title, msg, `/pages/idols/waiting?id=${id}`)
  }
}

const REASON = '宣传图与活动内容不符，请更换后重新提交'

const decide =
  (status: number, title: string) =>
  ({ id, memo = REASON }: Record<string, string>) => {
    const project = funding.projects.find((row) => row.id === Number(id))
    if (!project || project.status !== IN_REVIEW) return
    // Before its certification, nobody in a station can decide about refunds.
    if (status === ONLINE && stationById(project.sid).status !== CERTIFIED) {
      refuse('该应援站还未通过认证，请先审核应援站')
    }
    Object.assign(project, { status, memo: status === REFUSED ? memo : '' })
    const msg = status === REFUSED ? `「${project.title}」：${memo}` : `「${project.title}」已上线`
    notifyLaunchers(project, title, msg)
  }

addDesk('projects', {
  title: '经费活动',
  rows: () =>
    funding.projects.map(({ id, title, sid, status }) => ({
      id,
      text: `${stationById(sid).name} · ${title} · ${idolsStatus[status]?.name}`,
      actions: status === IN_REVIEW ? ['通过', '拒绝'] : [],
    })),
  actions: { 通过: decide(ONLINE, '活动审核通过'), 拒绝: decide(REFUSED, '活动审核未通过') },
})
