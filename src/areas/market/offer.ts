import { addMoney, priceText } from '@/libs/core'
import { given, type Rule } from '@/libs/validator'
import type { JoinedStar } from '@/state/userRecord'
import { postageText } from './goodsRules'
import { AUCTION, DRAW, FIXED_PRICE, type MarketGoods, type SaleMode } from './marketRecord'
import type { Offer } from './marketService'

/** Form values of goods that are put up for sale. */
export interface OfferFields extends Pick<
  MarketGoods,
  'optype' | 'categoryid' | 'title' | 'desc' | 'ads' | 'thumbs' | 'isgysite' | 'location'
> {
  /** As typed; empty for none. */
  amount: string
  oprice: string
  postfee: string
}

export const newOffer = (): OfferFields => ({
  optype: FIXED_PRICE,
  categoryid: 0,
  title: '',
  desc: '',
  ads: '',
  thumbs: [],
  amount: '',
  oprice: '',
  postfee: '',
  isgysite: 0,
  location: null,
})

/** Returns a stored amount as it is typed. 0 or a missing amount is an empty field. */
const typed = (amount?: number | null) => (amount ? String(amount) : '')

export const offerOf = (goods: MarketGoods): OfferFields => ({
  ...(Object.fromEntries(
    Object.entries(newOffer()).map(([field, none]) => [
      field,
      goods[field as keyof MarketGoods] ?? none,
    ]),
  ) as unknown as OfferFields),
  thumbs: [...goods.thumbs],
  amount: typed(goods.amount),
  oprice: typed(goods.oprice),
  postfee: typed(goods.postfee),
})

export const priceNames: Record<SaleMode, string> = {
  [FIXED_PRICE]: '价格',
  [DRAW]: '随缘底价',
  [AUCTION]: '起拍价',
}

const priceMissing: Record<SaleMode, string> = {
  [FIXED_PRICE]: '请填写交易金额',
  [DRAW]: '请输入随缘底价',
  [AUCTION]: '请输入起拍价',
}

/** Converts typed yuan to a number. An empty, incomplete or negative amount becomes 0. */
const yuan = (typed: string) => Math.max(addMoney(Number(typed) || 0), 0)

/** Returns the summary of the price and the postage in the form. */
export function priceLine({ optype, amount, oprice, postfee }: OfferFields): string {
  if (!amount) return '开个价'
  const postage = `邮费:${postageText({ optype, postfee: yuan(postfee) })}`
  if (optype !== FIXED_PRICE) return `底价:${priceText(amount)}，${postage}`
  return `${oprice ? `原价:${priceText(oprice)}，` : ''}现价:${priceText(amount)}，${postage}`
}

const least3 = (name: 'title' | 'desc', missing: string, short: string): Rule<typeof name> => ({
  name,
  checks: [
    { checkType: 'notnull', error: missing },
    { checkType: 'string', checkRule: '3,', error: short },
  ],
})

export const offerRules = (optype: SaleMode): Rule<keyof OfferFields>[] => [
  given('ads', '请上传二手宣传图'),
  least3('title', '请填写标题名称', '标题至少有3个字符'),
  least3('desc', '请填二手描述信息', '二手描述至少有3个字符'),
  {
    name: 'categoryid',
    checks: [{ checkType: 'between', checkRule: '1,99', error: '请选择物品分类' }],
  },
  given('amount', priceMissing[optype]),
]

/** Converts the form to the request. The proceeds are donated in the name of `star`. */
export function sentOffer(
  form: OfferFields,
  goods?: MarketGoods,
  star?: Pick<JoinedStar, 'starid' | 'star'>,
): Offer {
  return {
    ...form,
    id: goods?.id ?? 0,
    idstr: goods?.idstr ?? '',
    video: goods?.video ?? '',
    amount: yuan(form.amount),
    oprice: form.optype === FIXED_PRICE ? yuan(form.oprice) : 0,
    postfee: yuan(form.postfee),
    // A hidden location is never sent to the service.
    location: form.location?.isopen ? form.location : { isopen: 0, address: '', point: '' },
    starid: form.isgysite && star ? star.starid : '',
    star: form.isgysite && star ? star.star : '',
    nsize: 1,
  }
}
