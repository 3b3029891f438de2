import { dateStr, DAY, randStr } from '@/libs/core'
import { findMissing, type Missing } from '@/libs/checkForm'
import { given, type Rule } from '@/libs/validator'
import { UNLIMITED, type Project, type ProjectGoods, type ProjectRemark } from './projectRecord'

/** The common part of all launch forms: initial values and validation. */

/** Fields that every launch form sends. */
export interface ProjectForm {
  /** 0 for a new project. */
  id: number
  /** Version of the project that the form was loaded from. */
  edits?: number
  title: string
  ads: string
  /** Times in the format `2027-03-08 10:05`. */
  start: string
  expire: string
  desc: string
  thumbs: string[]
  /** The code of a private project. */
  cryptcode: string
}

const minute = (time?: number) => dateStr(time, 'Y-m-d h:i')

export function newForm(now: number): ProjectForm {
  return {
    id: 0,
    title: '',
    ads: '',
    start: minute(now),
    expire: minute(now + 7 * DAY * 1000),
    desc: '',
    thumbs: [],
    cryptcode: randStr(8),
  }
}

export const formOf = (project: Project): ProjectForm => ({
  id: project.id,
  edits: project.edits,
  title: project.title,
  ads: project.ads,
  start: minute(project.start),
  expire: minute(project.expire),
  desc: project.desc,
  thumbs: [...(project.attachs.thumbs ?? [])],
  cryptcode: project.cryptcode || randStr(8),
})

/** The questions that supporters answer with their order. */
export interface RemarksForm {
  isremark: number
  remarks: ProjectRemark[]
}

export const newRemarks = (): RemarksForm => ({ isremark: 0, remarks: [{ name: '', isempty: 0 }] })

export const remarksOf = ({ isremark, remarks }: Project): RemarksForm =>
  remarks.length ? { isremark, remarks: remarks.map((row) => ({ ...row })) } : newRemarks()

/** A row of goods. Typed numbers are text. */
export interface GoodsForm extends Pick<
  ProjectGoods,
  'name' | 'icon' | 'memo' | 'issurpass' | 'isprepaid' | 'isvirtual' | 'isonlyone'
> {
  /** Missing until the row has been stored. */
  id?: number
  sells?: number
  quantity?: number
  price: string | number
  /** The total stock, including sold pieces. */
  store: string | number
  maxbuy: string | number
  data: string
}

export const newGoods = (): GoodsForm => ({
  name: '',
  icon: '',
  memo: '',
  price: '',
  store: '',
  maxbuy: '',
  issurpass: 0,
  isprepaid: 0,
  isvirtual: 0,
  isonlyone: 0,
  data: '',
})

export const goodsOf = ({ goods }: Project): GoodsForm[] =>
  goods.map(({ data = '', ...row }) => ({ ...row, data, store: row.quantity }))

/** Returns the codes in a text, one per line. Each piece has its own code. */
const codesOf = (data: string) =>
  data
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean)

/** Whether each buyer gets their own code. The stock then equals the number of codes. */
export const hasCodes = ({ isvirtual, isonlyone }: GoodsForm) => !!isvirtual && !isonlyone

/** Returns the goods in the form that the service expects. */
export const sentGoods = (goods: GoodsForm[]): GoodsForm[] =>
  goods.map((row) => (hasCodes(row) ? { ...row, data: codesOf(row.data).join('\n') } : row))

/* Validation. Each function returns the first error. */

export const projectObstacle = (form: ProjectForm): Missing | undefined =>
  findMissing(form, [
    given('ads', '请上传活动宣传图'),
    given('title', '请填写活动标题'),
    { name: 'start', checks: [{ checkType: 'date', error: '请填写完活动开始时间' }] },
    { name: 'expire', checks: [{ checkType: 'date', error: '请填写完活动结束时间' }] },
    given('desc', '请填活动描述信息'),
  ])

/** Returns the name of a field in a certain row. */
export const rowField = (name: string, index: number) => `${name}${index}`

export function remarksObstacle({ isremark, remarks }: RemarksForm): Missing | undefined {
  const index = isremark ? remarks.findIndex(({ name }) => !name) : -1
  if (index < 0) return undefined
  return { name: rowField('remark', index), error: `自定义备注${index + 1}未填写备注名称` }
}

const GOODS_RULES: readonly Rule<keyof GoodsForm>[] = [
  given('name', '寄卖商品名称不能为空'),
  {
    name: 'store',
    checks: [
      { checkType: 'between', checkRule: `1,${UNLIMITED}`, error: '库存数量应在1-99999之间' },
    ],
  },
  {
    name: 'price',
    checks: [{ checkType: 'between', checkRule: '0.01,99999', error: '价格应在0.01-99999之间' }],
  },
  given('icon', '请上传寄卖物品图片哟'),
]

function codesError(row: GoodsForm): string | undefined {
  if (!row.isvirtual) return undefined
  if (!row.data) return '请输入虚拟商品信息'
  if (!hasCodes(row)) return undefined
  const codes = codesOf(row.data)
  if (new Set(codes).size < codes.length) return '商品激活码序列不能有相同的行哟.'
  return codes.length === Number(row.store) ? undefined : '商品数量与虚拟商品激活码行数不一致！'
}

export function goodsObstacle(
  goods: GoodsForm[],
  rules: readonly Rule<keyof GoodsForm>[] = GOODS_RULES,
): Missing | undefined {
  for (const [index, row] of goods.entries()) {
    const error = codesError(row)
    const missing = findMissing(row, rules) ?? (error && { name: 'data', error })
    if (missing) return { ...missing, name: rowField(missing.name, index) }
  }
  return undefined
}
