import { given, type Check, type Rule } from '@/libs/validator'
import type { ServiceItem, ServiceShop } from './skillRecord'
import type { ShopOffer } from './skillService'

/** Form of a service shop: its values, its checks and the request. */

export interface ServiceForm extends Pick<
  ServiceItem,
  'title' | 'ostype' | 'desc' | 'ads' | 'thumbs' | 'status'
> {
  /** Missing until the service is stored. */
  id?: number
  /** As typed. */
  price: string
  /** Identifies the service in the form. JSON omits symbols, so it is never sent. */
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

/** Both limits are allowed prices. */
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

/** Returns the name of a service's field in the whole form. */
export const fieldOf = (name: string, index: number) => `services.${index}.${name}`

/** Returns all field values by name, and the checks in the order of the fields on the screen. */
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

/** Converts the form to the request. Fields that aren't in the form keep their stored values. */
export const sentShop = (form: ShopForm, shop?: ServiceShop): ShopOffer => ({
  id: shop?.id ?? 0,
  idstr: shop?.idstr ?? '',
  desc: shop?.desc ?? '',
  thumbs: shop?.thumbs ?? [],
  ...(shop && { price: shop.price }),
  ...form,
  services: form.services.map((service) => ({ ...service, price: Number(service.price) })),
})
