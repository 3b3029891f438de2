import { HOUR } from '@/libs/core/dates'
import { seconds } from '../../core/clock'
import { art, nextId } from '../../core/db'
import type { StoredPicture, StoredTag } from './pictures'

/** Pictures that fans have posted to the communities of their stars. */

const FANS = [10086201, 10086202, 10086203, 10086205, 10086206, 10086209]
const XINGHE = 3

const EMOJIS = [
  ['sunflower', '生日会门口的花墙'],
  ['guitar', '返场弹的那把吉他'],
  ['metro', '人民广场站的灯箱，路过记得拍照'],
  ['microphone', '安可最后一首'],
  ['bouquet', '粉丝送的花，她抱了全程'],
  ['ferris-wheel', '音乐节的摩天轮'],
  ['camera', '前排实拍，未修图'],
  ['birthday-cake', '今年的生日蛋糕'],
  ['crescent-moon', '散场的时候月亮刚好出来'],
  ['ticket', '集齐巡演的票根'],
  ['sparkles', ''],
  ['balloon', '应援气球铺满看台'],
] as const
const SHAPES = ['1080x1440', '1080x1080', '1440x1080', '1080x1620', '1080x1350'] as const

const CAMERA = {
  Make: 'SONY',
  Model: 'ILCE-7M4',
  ExposureMode: 'Manual',
  ExposureBiasValue: 0.3,
  FNumber: 2.8,
  ShutterSpeedValue: '1/500',
  FocalLength: 135,
  FocalLengthIn35mmFilm: 135,
  WhiteBalance: 'Auto',
  ColorSpace: 'sRGB',
  DateTimeDigitized: '2026-11-08 20:46',
}

const pick = <Item>(items: readonly Item[], index: number) => items[index % items.length]!

export const newTag = (userid: number, tagid: number, name: string, x: number, y: number) =>
  ({ id: nextId('pictureTag', 4001), tagid, name, userid, pos: { x, y } }) satisfies StoredTag

function picture(starid: number, index: number): StoredPicture {
  const [emoji, marks] = pick(EMOJIS, index * 5)
  const size = pick(SHAPES, index * 3 + starid)
  const [width = 0, height = 0] = size.split('x').map(Number)
  const userid = pick(FANS, index * 5 + Math.floor(index / 6))
  const isGood = index % 7 === 2
  return {
    id: nextId('picture', 6001),
    starid,
    userid,
    ads: art(emoji, `${width / 2}x${height / 2}`),
    src: art(emoji, size),
    lsize: { width, height },
    marks,
    stime: seconds() - (index + 1) * 7 * HOUR,
    issquare: index % 9 === 4 ? 0 : 1,
    quality: isGood ? 1 : 0,
    original: index % 11 === 3 ? 1 : 0,
    attribute: isGood ? CAMERA : {},
    // The ids of the tags are those of the star.
    tags: [
      ...(index % 2 ? [] : [newTag(userid, starid === 1 ? 1 : 2, '生日灯箱', 380, -420)]),
      ...(index % 3 ? [] : [newTag(userid, starid === 1 ? 3 : 4, '巡演现场', 120, -160)]),
    ],
  }
}

/** The newest first. */
export const samplePictures = (): StoredPicture[] =>
  [
    ...Array.from({ length: 45 }, (_, index) => picture(1, index)),
    ...Array.from({ length: 12 }, (_, index) => picture(XINGHE, index)),
  ].sort((one, other) => other.stime - one.stime)
