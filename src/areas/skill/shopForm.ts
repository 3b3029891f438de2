import { given, type Check, type Rule } from '@/libs/validator'
import type { ServiceItem, ServiceShop } from './skillRecord'
import type { ShopOffer } from './skillService'

/** The form of a service shop: what its owner types, what is missing in it, and what the service gets. */

export interface ServiceForm extends Pick<
  ServiceItem,
  'title' | 'ostype' | 'desc' | 'ads' | 'thumbs' | 'status'
> {
  /** Missing until it is stored. */
  id?: number
  /** As typed. */
  price: string
  /** Tells the services of the form apart; no symbol is ever sent. */
  key: symbol
}

export interface ShopForm extends Pick<ServiceShop, 'title' | 'ads'> {
  services: ServiceForm[]
}

export const newService = (): ServiceForm => ({
  title: '',
  ostype: 0,
  price: '',
  desc: '',
  ads: '',
  thumbs: [],
  status: 1,
  key: Symbol(),
})

export const formOf = (shop?: ServiceShop): ShopForm => ({
  title: shop?.title ?? '',
  ads: shop?.ads ?? '',
  services: shop?.services.length
    ? shop.services.map(({ idstr: _, ...service }) => ({
        ...service,
        thumbs: [...service.thumbs],
        price: String(service.price),
        key: Symbol(),
      }))
    : [newService()],
})

/** The lowest and the highest price can be asked for, too. */
export const inPriceRange = (error: string): Check => ({
  checkType: 'between',
  checkRule: '0.01,99999',
  error,
})
export const isCategory = (error: string): Check => ({
  checkType: 'between',
  checkRule: '1,99',
  error,
})

const serviceRules: Rule<keyof ServiceForm>[] = [
  given('title', '请填写技能服务名称'),
  { name: 'ostype', checks: [isCategory('请选择技能服务类型')] },
  {
    name: 'price',
    checks: [
      { checkType: 'notnull', error: '请填写服务价格' },
      inPriceRange('服务价格应该在1-99999之间'),
    ],
  },
  given('desc', '请填写服务描述'),
]

/** The name of a field of one of the services, among all fields of the form. */
export const fieldOf = (name: string, index: number) => `services.${index}.${name}`

/** Every field of the form by its name, with the checks in the order in which people fill it in. */
export function checksOf({ title, ads, services }: ShopForm) {
  const fields: Record<string, unknown> = { title, ads }
  const rules: Rule[] = [given('ads', '请上传封面图'), given('title', '请填写标题名称')]
  for (const [index, service] of services.entries()) {
    for (const { name, checks } of serviceRules) {
      fields[fieldOf(name, index)] = service[name]
      rules.push({ name: fieldOf(name, index), checks })
    }
  }
  return { fields, rules }
}

/** What the form does not ask for goes back as it came. */
export const sentShop = (form: ShopForm, shop?: ServiceShop): ShopOffer => ({
  id: shop?.id ?? 0,
  idstr: shop?.idstr ?? '',
  desc: shop?.desc ?? '',
  thumbs: shop?.thumbs ?? [],
  ...(shop && { price: shop.price }),
  ...form,
  services: form.services.map((service) => ({ ...service, price: Number(service.price) })),
})
