import { timeHere } from '@/libs/core/dates'
import { EVENT, PICTURE, PLACE, PROFILE, TAG, type ReviewCase } from './reviewCase'

/** One line of a suggestion, on the side of the current or the suggested state. */
export interface CaseLine {
  /** Includes the colon. Without a label, only the text is shown. */
  label?: string
  text: string
  /** Whether the text differs from the current state. */
  isNew?: boolean
}

interface Side {
  /** Paths of the pictures; a cover comes before an avatar. */
  pictures: string[]
  lines: CaseLine[]
}

/** A suggestion prepared for comparison: the current state next to the suggested one. */
export interface CaseSides {
  /** Name of the kind of case. */
  heading: string
  /** The requested change in one line. */
  wish: string
  now: Side
  wanted: Side
  /** Path of the full-size picture that the suggestion is about. */
  full?: string
  /** Name of the tag that should be removed from the picture. */
  tag?: string
}

interface Reading {
  /** Names for the numeric values in a profile. */
  constellation?: readonly string[]
  ostype?: readonly string[]
  /** Set for the user's own list of suggestions. Its header shows the time, and its lines include the tag. */
  isRow?: boolean
}

type Fields = Record<string, unknown>

const NOTHING = '“无”'
const MALE = 1

/** Returns a value as text. 0 stands for a missing one: one state may have a flag that the other leaves out. */
const written = (value: unknown) =>
  value && (typeof value === 'string' || typeof value === 'number') ? String(value) : ''
/** Formats a day as 2026-05-01. The service also sends 20260501. */
const day = (value: unknown) => written(value).replace(/^(\d{4})(\d{2})(\d{2})$/, '$1-$2-$3')
const pictures = (...paths: unknown[]) => paths.map(written).filter(Boolean)

/** The profile fields that reviewers see. Links are left out. */
const PROFILE_FIELDS: readonly (readonly [
  field: string,
  label: string,
  text?: (value: number, reading: Reading) => string | undefined,
])[] = [
  ['gender', '性别：', (value) => (value === MALE ? '男' : value == null ? '' : '女')],
  [
    'constellation',
    '星座：',
    (value, reading) => (value && reading.constellation?.[value]) || '“空”',
  ],
  ['alname', '昵称：'],
  ['birthday', '生日：'],
  ['hisdebut', '出道：'],
  ['ostype', '地区：', (value, reading) => reading.ostype?.[value]],
  ['occupation', '职业：'],
  ['description', '简介：'],
]
const PROFILE_HEAD = ['cover', 'avatar', 'star']

const differs = (field: string, { odatas, datas }: Pick<ReviewCase, 'odatas' | 'datas'>) =>
  written(odatas[field]) !== written(datas[field])

/** Returns whether reviewers can see what the suggestion changes. */
export const showsChange = (item: Pick<ReviewCase, 'reftype' | 'odatas' | 'datas'>): boolean =>
  item.reftype !== PROFILE ||
  [...PROFILE_HEAD, ...PROFILE_FIELDS.map(([field]) => field)].some((field) => differs(field, item))

function ofProfile(item: ReviewCase, reading: Reading): Omit<CaseSides, 'heading' | 'wish'> {
  const changed = PROFILE_FIELDS.filter(([field]) => differs(field, item))
  const side = (fields: Fields, isWanted: boolean): Side => ({
    pictures: pictures(fields.cover, fields.avatar),
    lines: [
      { label: '名称：', text: written(fields.star), isNew: isWanted && differs('star', item) },
      ...changed.map(([field, label, text = written]) => ({
        label,
        text: text(fields[field] as number, reading) ?? '',
        isNew: isWanted,
      })),
    ],
  })
  return { now: side(item.odatas, false), wanted: side(item.datas, true) }
}

/** Returns the lines of an event. With `before`, marks the lines that differ from that event. */
function eventLines({ isRow }: Reading, event: Fields, before?: Fields): CaseLine[] {
  const line = (label: string, text: string, ...fields: string[]): CaseLine => ({
    label,
    text,
    isNew: !!before && fields.some((field) => written(event[field]) !== written(before[field])),
  })
  const first = event.isfirst ? '第一次' : ''
  return [
    line(isRow ? '时间：' : '日期：', day(event.symd), 'symd'),
    line('事件：', first + written(event.name) || NOTHING, 'isfirst', 'name'),
    line('地点：', written(event.address) || NOTHING, 'address'),
    line('描述：', written(event.desc) || NOTHING, 'desc'),
  ]
}

const REMOVES = 1

function ofPlace(
  { title, odatas, datas }: ReviewCase,
  reading: Reading,
): Omit<CaseSides, 'heading'> {
  const from = (datas.otopic ?? {}) as Fields
  const to = datas.atopic as Fields | undefined
  const shared = {
    now: { pictures: pictures(odatas.ads), lines: eventLines(reading, from) },
    full: written(odatas.src),
  }
  if (datas.optype === REMOVES || !to) {
    return { ...shared, wish: title, wanted: { pictures: [], lines: reason(datas) } }
  }
  // An event without its own day takes place on the same day as the old one.
  const event = { ...to, symd: to.symd || from.symd }
  const wanted = { pictures: [], lines: eventLines(reading, event, from) }
  return { ...shared, wish: `素材移至${day(event.symd)}`, wanted }
}

const reason = ({ remark }: Fields): CaseLine[] => [
  { label: '理由：', text: written(remark), isNew: true },
]

function ofPicture(
  { stime, odatas, datas }: ReviewCase,
  { isRow }: Reading,
): Omit<CaseSides, 'heading' | 'wish'> {
  const tag = written((datas.tag as Fields | undefined)?.name)
  const lines: (CaseLine | false)[] = [
    { text: isRow ? '素材信息' : timeHere(stime) },
    !!odatas.original && { text: '原创作者发布' },
    !!odatas.quality && { text: '高质量图片' },
    !!odatas.marks && { label: '描述：', text: written(odatas.marks) },
  ]
  return {
    now: { pictures: pictures(odatas.ads), lines: lines.filter((line) => !!line) },
    wanted: {
      pictures: [],
      lines: [...(isRow && tag ? [{ label: '名称：', text: tag }] : []), ...reason(datas)],
    },
    full: written(odatas.src),
    tag,
  }
}

/** Returns both sides of a suggestion, or `undefined` if this app doesn't know its kind. */
export function sidesOf(item: ReviewCase, reading: Reading): CaseSides | undefined {
  const { reftype, title, odatas, datas } = item
  switch (reftype) {
    case PROFILE:
      return { heading: '编辑明星信息', wish: title, ...ofProfile(item, reading) }
    case EVENT:
      return {
        heading: '编辑事件',
        wish: title,
        now: { pictures: pictures(odatas.thumb), lines: eventLines(reading, odatas) },
        wanted: {
          pictures: pictures(datas.thumb),
          // Leave out fields that were empty and stay empty.
          lines: eventLines(reading, datas, odatas).filter(
            ({ text, isNew }) => isNew || text !== NOTHING,
          ),
        },
      }
    case PLACE:
      return { heading: '媒体审核', ...ofPlace(item, reading) }
    case TAG:
      return { heading: '原素材信息', wish: '删除该标签', ...ofPicture(item, reading) }
    case PICTURE:
      return { heading: '原素材信息', wish: '删除该图片', ...ofPicture(item, reading) }
    default:
      return undefined
  }
}
