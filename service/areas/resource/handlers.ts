/*
 * Lets users browse, filter and search support placements, and lets the operator withdraw or
 * restore them. The lists start from offered, which leaves out withdrawn placements, pass through
 * the filter from matching where there is one, and end in toRow, which cuts a placement down to
 * what a list shows. The home search uses the same filter and rows as the browsing request.
 * Example cases and packages are put together from the placements and sample texts on each
 * request.
 */
import {
  FIXED_PRICE,
  type CaseRow,
  type ResourceCategory,
  type ResourceConfig,
  type ResourcePackage,
  type ResourceRow,
} from '@/areas/resource/resourceRecord'
import { TAKEN } from '@/components/time/calendar'
import { priceText } from '@/libs/core/money'
import { area, number, page, refuse, refuseAccess, text, type Body } from '../../core/area'
import { calendar } from '../../core/calendar'
import { daysBack } from '../../core/clock'
import { art } from '../../core/db'
import { addDesk } from '../../core/operator'
import { addSearch } from '../home/search'
import { isCertified } from '../station/stations'
import { isTaken } from './orderHandlers'
import { REGIONS, TYPES } from './placements'
import { resourceOf, resources, type Resource } from './resources'

/** Requests for browsing the support placements. */

const priceHtml = ({ optype, price, unit }: Resource) =>
  optype === FIXED_PRICE ? `<b>${priceText(price)}</b><small>/${unit}</small>` : '<b>协商待定</b>'

/**
 * The price leaves as ready HTML, so a list shows a negotiated price without knowing about optype.
 */
const toRow = (resource: Resource): ResourceRow => ({
  id: resource.id,
  ads: resource.ads,
  typens: resource.typens,
  title: resource.title,
  sprice: priceHtml(resource),
  adress: resource.adress,
})

/**
 * Worked out on each call, so a change at the operator's desk shows in the next request.
 */
const offered = () => resources.list.filter(({ withdrawn }) => !withdrawn)

/**
 * Object keys are strings, but placements are compared by a numeric type, hence the conversion.
 */
const types = Object.entries(TYPES).map(([id, name]) => ({ id: Number(id), name }))

/**
 * Cities are grouped under the index of their region, and the requests send these indexes back
 * instead of names.
 */
const config = {
  resion: {
    pitems: REGIONS.map(([region]) => region),
    citems: Object.fromEntries(REGIONS.map(([, cities], region) => [region, cities])),
  },
  type: types,
  price: { maxprice: 50000 },
} satisfies ResourceConfig

/** Several selected options arrive as a list, a single one as a value. */
const choices = (value: unknown) => [value].flat().map(text).filter(Boolean)

/** Returns a filter for the requested placements. Those with a negotiated price match no budget. */
function matching({ query, region, citys, type, minprice, maxprice, filterid }: Body) {
  // An empty query is contained in every text, so it filters nothing out.
  const words = text(query).trim().toLowerCase()
  // Turns city indexes into names. An unknown index becomes undefined but still counts as a
  // choice, so it doesn't widen the result to all cities.
  const cities = choices(citys).map((key) => config.resion.citems[number(region)]?.[key])
  const kinds = choices(type).map(Number)
  const [least, most] = [number(minprice), number(maxprice)]
  // An upper price of 0 means no limit: with 1000 and 0, fixed prices from 1000 upwards match.
  // With both at 0 the price test is skipped, and negotiated prices match too. The placement given
  // as filterid is left out.
  return (resource: Resource) =>
    resource.id !== number(filterid) &&
    `${resource.title}${resource.adress}${resource.typens}`.toLowerCase().includes(words) &&
    (!cities.length || cities.includes(resource.adress)) &&
    (!kinds.length || kinds.includes(resource.type)) &&
    ((!least && !most) ||
      (resource.optype === FIXED_PRICE &&
        resource.price >= least &&
        resource.price <= (most || Infinity)))
}

/**
 * Sizes are rotated by index so that neighbouring pictures differ in height.
 */
const SHAPES = ['400x300', '400x500', '400x400']
const STATIONS: [name: string, avatar: string][] = [
  ['林夏应援站', 'sunflower'],
  ['周屿的岛', 'desert-island'],
  ['星禾观测所', 'telescope'],
  ['江野补给站', 'deciduous-tree'],
  ['许知意花店', 'tulip'],
  ['白鹭栖息地', 'swan'],
]

/**
 * Four wishes, six stations and three picture sizes rotate together, so the same combination
 * returns after 12 cases.
 */
const WISHES = [
  '25 岁生日快乐，愿你一直被爱包围。',
  '出道四周年，谢谢你一直在唱。',
  '巡演首站，和你一起点亮这座城市。',
  '新专辑上线，路过的人都停下来看了一眼。',
]

/**
 * Index 7 gives id 8, the second station and a first argument of 75 for daysBack, since stations
 * start over after six. The caller's fields come last.
 */
function caseRow(index: number, fields: Pick<CaseRow, 'ads' | 'msg' | 'weibo'>): CaseRow {
  const [user, avatar] = STATIONS[index % STATIONS.length]!
  return {
    id: index + 1,
    user,
    avatar: art(avatar),
    addtime: daysBack(index * 9 + 12, index + 1),
    ...fields,
  }
}

/** Completed support placements, shown as examples. */
const cases = () =>
  resources.list.slice(0, 46).map(({ id, ads, adress, title }, index) =>
    caseRow(index, {
      ads: ads.replace(/\d+x\d+/, SHAPES[index % SHAPES.length]!),
      msg: `${adress} · ${title}。${WISHES[index % WISHES.length]}`,
      weibo: `/pages/resource/detail?id=${id}`,
    }),
  )

/**
 * These rows have ids from 1 to 5, which also occur among the ordinary cases, so an id is unique
 * only within one of the two lists.
 */
const charityCases = () =>
  [
    ['books', '山区小学的图书角落成，一共 1,200 册书。'],
    ['deciduous-tree', '公益林第三期 500 棵梭梭树完成栽种。'],
    ['dog-face', '流浪动物救助站收到 60 袋口粮。'],
    ['backpack', '给 80 个孩子送去开学书包。'],
    ['red-heart', '为先心病儿童筹集的手术费已经转给医院。'],
  ].map(([emoji, msg], index) =>
    caseRow(index, {
      ads: art(emoji!, SHAPES[index % SHAPES.length]),
      msg: msg!,
      weibo: '/pages/benefit/index',
    }),
  )

/** Selections that customer service has put together for a station, by serial number. */
const packages: Record<string, { tags: string; amount: number; titles: string[] }[]> = {
  LX25: [
    { tags: '生日当天 · 上海地铁', amount: 18800, titles: ['人民广场站', '徐家汇站', '静安寺站'] },
    { tags: '生日周 · 城市大屏', amount: 52000, titles: ['三里屯', '春熙路', '解放碑'] },
  ],
}

/**
 * Object.hasOwn keeps a serial number such as "constructor" from finding an inherited property. A
 * title can match several placements by its beginning, or none; the amount is fixed and doesn't
 * depend on them.
 */
function packagesOf(sn: string): ResourcePackage[] {
  const found = Object.hasOwn(packages, sn) ? packages[sn]! : refuse('意向清单不存在')
  return found.map(({ tags, amount, titles }) => ({
    tags,
    amount,
    resource: titles.flatMap((title) =>
      offered()
        .filter((row) => row.title.startsWith(title))
        .map(toRow),
    ),
  }))
}

area({
  '/resource/categoryv2': () => ({
    list: types.map(({ id, name }): ResourceCategory => ({
      type: id,
      title: name,
      list: offered()
        .filter(({ type }) => type === id)
        .slice(0, 4)
        .map(toRow),
    })),
  }),

  '/resource': ({ body }) => ({ list: page(offered().filter(matching(body)), body).map(toRow) }),

  '/resource/config': () => ({ config }),

  '/resource/detail': ({ user, body }) => {
    // resourceOf also finds withdrawn placements, so the flag is checked here and kept out of the
    // answer. A visitor without an account simply gets isstations false.
    const { withdrawn, ...resource } = resourceOf(number(body.resourceid))
    if (withdrawn) refuseAccess('该资源已下架')
    return { resource, isstations: !!user && isCertified(user.id) }
  },

  '/resource/reserve': ({ user, body }) => ({
    data: calendar(Math.min(Math.max(number(body.month), 1), 24)).map((month) => ({
      ...month,
      list: month.list.map((day) =>
        isTaken(number(body.resourceid), Number(day.symd), user?.id)
          ? { ...day, isreserve: TAKEN }
          : day,
      ),
    })),
  }),

  '/resource/classic': ({ body }) => {
    const words = text(body.kstr).trim()
    // Both kinds have the same shape, so the search in user and msg and the paging below work for
    // either.
    const rows = number(body.isgy) ? charityCases() : cases()
    return {
      list: page(
        rows.filter(({ user, msg }) => `${user}${msg}`.includes(words)),
        body,
      ),
    }
  },

  '/resource/batchs': ({ body }) => ({
    list: packagesOf(text(body.sn)),
    wxcli: { img: art('woman-office-worker-light'), realname: '小V', wx: 'zelvo-kf02' },
  }),
})

// Only the query is passed, so the other conditions of the filter have nothing to restrict.
addSearch('resource', (query) => offered().filter(matching({ query })).map(toRow))

/**
 * Returns the action for one state, so that both desk buttons share the code. The desk passes the
 * id as a string.
 */
const withdraw =
  (withdrawn: boolean) =>
  ({ id }: Record<string, string>) =>
    void (resourceOf(Number(id)).withdrawn = withdrawn)

addDesk('resources', {
  title: '应援资源',
  // Lists all placements, not just the offered ones, because a withdrawn one must stay visible to
  // be restored.
  rows: () =>
    resources.list.map(({ id, adress, title, price, unit, withdrawn }) => ({
      id,
      text: `${adress} · ${title}${price ? ` ¥${price}/${unit}` : ''}${withdrawn ? ' · 已下架' : ''}`,
      actions: [withdrawn ? '上架' : '下架'],
    })),
  actions: { 下架: withdraw(true), 上架: withdraw(false) },
})
