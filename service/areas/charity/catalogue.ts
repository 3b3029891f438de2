/*
 * Holds the charity organizations and projects and turns them into the rows and details that
 * clients get. Projects are written as short calls that fill in defaults and borrow the region and
 * a picture from their organization. Regions, types and feedback are stored as numbers and
 * replaced by names from config on the way out. Ids come from positions in the lists, so the order
 * of entries matters.
 */
import {
  CERTIFICATE,
  NO_PRICE,
  type CharityConfig,
  type CharityProject,
  type CharityRow,
} from '@/areas/charity/charityRecord'
import { priceText } from '@/libs/core/money'
import { refuse } from '../../core/area'
import { art } from '../../core/db'
import { addToPriceDesk } from '../../core/prices'

/** Charity organizations and their projects, maintained by staff. */

const [NATION, WEST, EAST, SOUTH, NORTH] = [1, 2, 3, 4, 5]
/**
 * Exported as literal values, in contrast to the regions above, which are used in this module
 * alone.
 */
export const [EDUCATION, ANIMALS, FORESTS, ILLNESS, ELDERLY, DISASTERS] = [
  1, 2, 3, 4, 5, 6,
] as const
const [LETTER, KEEPSAKE] = [1, 3]

/**
 * One list serves as both rktype and gyobject in the config, so a new type appears in both.
 */
const types = [
  { id: EDUCATION, name: '教育助学' },
  { id: ANIMALS, name: '动物保护' },
  { id: FORESTS, name: '环保植树' },
  { id: ILLNESS, name: '大病救助' },
  { id: ELDERLY, name: '关爱老人' },
  { id: DISASTERS, name: '灾害救援' },
]

export const config: CharityConfig = {
  region: [
    { id: NATION, name: '全国' },
    { id: WEST, name: '西部' },
    { id: EAST, name: '华东' },
    { id: SOUTH, name: '华南' },
    { id: NORTH, name: '华北' },
  ],
  rktype: types,
  gyobject: types,
  gyfeedback: [
    { id: LETTER, name: '感谢信' },
    { id: CERTIFICATE, name: '电子证书' },
    { id: KEEPSAKE, name: '纪念品' },
  ],
  ratiofee: 0.006,
}

export interface Organization {
  id: number
  title: string
  icon: string
  region: number
  desc: string
}

/**
 * The text is wrapped in a paragraph because desc is HTML.
 */
const organization = (
  id: number,
  title: string,
  emoji: string,
  region: number,
  text: string,
): Organization => ({ id, title, icon: art(emoji), region, desc: `<p>${text}</p>` })

/**
 * Each number must equal the position in the list below, counted from 1, because project() reads
 * organizations[btorgid - 1]. Moving an entry without its number would give projects the wrong
 * region and picture.
 */
const [READING, SPRINGBUD, PAWS, OASIS, HEARTBEAT, SUNSET, RESCUE] = [1, 2, 3, 4, 5, 6, 7]

export const organizations: readonly Organization[] = [
  organization(
    READING,
    '萤火乡村阅读',
    'books',
    WEST,
    '2014 年起为山区小学建图书角，每一册书都由老师选定。至今有 1,260 间教室有了自己的书架。',
  ),
  organization(
    SPRINGBUD,
    '春芽助学计划',
    'seedling',
    WEST,
    '为寄宿的孩子准备午餐、书包和冬衣，志愿者每学期走访一次。',
  ),
  organization(
    PAWS,
    '小爪流浪动物救助',
    'paw-prints',
    EAST,
    '收容、绝育、找到新的家。现有 214 只猫和狗。',
  ),
  organization(
    OASIS,
    '绿洲公益林',
    'deciduous-tree',
    NORTH,
    '在沙地种梭梭和柠条，三年后仍活着的才算一棵。',
  ),
  organization(HEARTBEAT, '心跳救助中心', 'red-heart', NATION, '帮助患先天性心脏病的孩子做手术。'),
  organization(SUNSET, '暖阳老人关怀', 'sunset', EAST, '陪独居老人吃一顿饭，修一盏灯，说说话。'),
  organization(
    RESCUE,
    '益起救援队',
    'helicopter',
    SOUTH,
    '洪水和地震之后的头 72 小时，把水、帐篷和药送到。',
  ),
]

/**
 * Stores numbers for region and type; toProject adds the names along with the organization's title
 * and icon.
 */
export interface Project extends Pick<
  CharityProject,
  | 'id'
  | 'title'
  | 'desc'
  | 'ads'
  | 'pics'
  | 'price'
  | 'unit'
  | 'minsize'
  | 'gyfeedback'
  | 'isoperate'
> {
  btorgid: number
  region: number
  /** The type of charity. */
  type: number
}

/**
 * The fields in which a project may differ from the defaults in project().
 */
type Terms = Partial<Pick<Project, 'unit' | 'minsize' | 'gyfeedback' | 'isoperate' | 'region'>>

/**
 * The terms are spread last and win over the defaults. The audio books, for example, belong to an
 * organization in the west but are listed nationwide through their region. The id is missing here,
 * since it depends on the place in the final list.
 */
function project(
  [title, emoji, price]: readonly [title: string, emoji: string, price: number],
  btorgid: number,
  type: number,
  text: string,
  terms: Terms = {},
): Omit<Project, 'id'> {
  // The same emoji is drawn in two shapes, one for ads and one for pics. The second of the pics is
  // the organization's icon with the size in its address exchanged.
  const picture = (shape: string) => art(emoji, shape)
  return {
    title,
    btorgid,
    type,
    price,
    desc: `<p>${text}</p>`,
    ads: picture('600x400'),
    pics: [picture('750x500'), organizations[btorgid - 1]!.icon.replace('400x400', '750x500')],
    region: organizations[btorgid - 1]!.region,
    unit: '份',
    minsize: 0,
    gyfeedback: CERTIFICATE,
    isoperate: 1,
    ...terms,
  }
}

/** One organization has the same projects in each of these places. */
const PLACES = ['大凉山', '怒江', '甘南', '黔东南', '和田', '玉树', '通江', '镇雄']
const CARE = [
  ['热乎午餐', 'steaming-bowl', 6, '一份有肉有菜的午餐。'],
  ['开学书包', 'backpack', 68, '书包、文具和一本词典。'],
  ['过冬棉衣', 'coat', 120, '一件棉衣，一双棉鞋，按孩子的尺码准备。'],
] as const

/**
 * Eight places with three kinds of help make 24 projects, grouped by place.
 */
const schools = PLACES.flatMap((place) =>
  CARE.map(([title, emoji, price, text]) =>
    project([`${place} · ${title}`, emoji, price], SPRINGBUD, EDUCATION, text),
  ),
)

/**
 * The ids are given at the end, by position: nine single projects get 1 to 9, the schools 10 to 33
 * and the music lessons 34. Another place would shift the music lessons to 37, so anything that
 * stores a project id depends on this order.
 */
export const projects: readonly Project[] = [
  project(
    ['先心病儿童手术', 'anatomical-heart', 50],
    HEARTBEAT,
    ILLNESS,
    '一台手术约 3 万元，由 600 份凑成。',
    { gyfeedback: LETTER },
  ),
  project(
    ['流浪猫口粮', 'cat-face', 15],
    PAWS,
    ANIMALS,
    '一份是一只成年猫十天的口粮。满五份发车，随感谢明信片寄出一枚小爪徽章。',
    { minsize: 5, gyfeedback: KEEPSAKE },
  ),
  project(['流浪狗绝育', 'dog-face', 180], PAWS, ANIMALS, '手术、疫苗和七天的照看。', {
    unit: '只',
  }),
  project(['沙地梭梭林', 'deciduous-tree', 10], OASIS, FORESTS, '一棵梭梭能守住十平方米沙地。', {
    unit: '棵',
  }),
  project(
    ['明星公益林冠名', 'evergreen-tree', 0],
    OASIS,
    FORESTS,
    '一千棵起，立牌冠名，每年两次回访。',
  ),
  project(['老人的一顿热饭', 'pot-of-food', 12], SUNSET, ELDERLY, '送到门口，坐下来一起吃。', {
    gyfeedback: LETTER,
  }),
  project(
    ['洪水应急包', 'canoe', 99],
    RESCUE,
    DISASTERS,
    '水、毯子、头灯和常用药，够一家人三天。',
    {
      isoperate: 0,
      gyfeedback: LETTER,
    },
  ),
  project(
    ['山区图书角', 'books', 20],
    READING,
    EDUCATION,
    '一份是两册新书，贴上明星的藏书票，放进山区小学教室后面的书架。每学期末寄来借阅记录。',
  ),
  project(['会说话的书', 'headphone', 30], READING, EDUCATION, '为视障孩子录一本有声书。', {
    region: NATION,
  }),
  ...schools,
  project(
    ['云上的音乐课', 'musical-notes', 45],
    SPRINGBUD,
    EDUCATION,
    '一节远程音乐课和一支竖笛。',
  ),
].map((row, index) => ({ ...row, id: index + 1 }))

// Hands over the project rows themselves, labelled by title.
addToPriceDesk(
  () => projects,
  ({ title }) => title,
)

/**
 * An unknown id is refused, so callers get an organization without having to check for undefined.
 */
export const organizationOf = (id: number) =>
  organizations.find((row) => row.id === id) ?? refuse('该公益组织不存在')
export const projectOf = (id: number) =>
  projects.find((row) => row.id === id) ?? refuse('该公益项目不存在')

/**
 * A project without a price is shown as open to negotiation, as with the named forest, whose price
 * is 0.
 */
export const hasPrice = ({ price }: Pick<Project, 'price'>) => price > NO_PRICE

/** The project that gets the proceeds of charity sales in the market. */
export const MARKET_PROJECT = projects.find(({ title }) => title === '山区图书角')!

/**
 * An id that isn't among the choices gives an empty text instead of an error, so a list can still
 * be shown.
 */
const nameIn = (choices: { id: number; name: string }[], wanted: number) =>
  choices.find(({ id }) => id === wanted)?.name ?? ''
export const regionName = (region: number) => nameIn(config.region, region)

/**
 * The short form for lists. sprice is HTML with the unit after the price, and the feedback is
 * given by name, whereas toProject passes on its number.
 */
export function toRow(row: Project): CharityRow {
  const { id, title, ads, isoperate, price, unit, gyfeedback, region } = row
  return {
    id,
    title,
    ads,
    isoperate,
    sprice: hasPrice(row) ? `<b>${priceText(price)}</b><small>/${unit}</small>` : '<b>协商待定</b>',
    cregion: regionName(region),
    cgyfeedback: nameIn(config.gyfeedback, gyfeedback),
  }
}

/**
 * Copies the fields one by one, so a field added to Project doesn't reach clients until it is
 * named here. An unknown organization makes the whole call fail.
 */
export function toProject(row: Project): CharityProject {
  const { title: org, icon: oicon } = organizationOf(row.btorgid)
  return {
    id: row.id,
    title: row.title,
    desc: row.desc,
    ads: row.ads,
    pics: row.pics,
    price: row.price,
    unit: row.unit,
    minsize: row.minsize,
    cregion: regionName(row.region),
    cgyobject: nameIn(config.rktype, row.type),
    gyfeedback: row.gyfeedback,
    isoperate: row.isoperate,
    btorgid: row.btorgid,
    org,
    oicon,
    sharetext: `${org}「${row.title}」，以爱豆之名，一起把温暖送到。`,
  }
}
