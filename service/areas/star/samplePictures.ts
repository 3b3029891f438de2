/*
 * Generates 45 pictures for star 1 and 12 for star 3, and merges them by time. Text, shape,
 * author, tags and marks of quality all follow from the position by remainders, not from chance,
 * so the mix is the same on each run. Code that relies on certain pictures being present is
 * affected by changes to these steps.
 */
import type { View } from '../../../art/artwork'
import { hoursBack } from '../../core/clock'
import { art, idOf, nextId } from '../../core/db'
import type { StoredPicture, StoredTag } from './pictures'

/** Sample pictures in the communities of the stars. */

const FANS = ['小满', '一只栗子', '林夏应援站', '阿柚', '北北', '青提'].map(idOf)
/** Drawings are original works of this certified author. */
const PAINTER = idOf('林夏的小行星')
/**
 * A post with one of these emoji goes to PAINTER and counts as original, whichever fan was due.
 * For star 1 this happens at index 20 and 35.
 */
const DRAWN: readonly string[] = ['ringed-planet', 'artist-palette']
const XINGHE = 3

/** With the view `many`, the picture repeats its subject. Otherwise it shows a single large one. */
const POSTS: readonly (readonly [emoji: string, marks: string, view?: View])[] = [
  ['sunflower', '生日会门口的花墙', 'many'],
  ['guitar', '返场弹的那把吉他'],
  ['metro', '人民广场站的灯箱，路过记得拍照'],
  ['microphone', '安可最后一首'],
  ['bouquet', '粉丝送的花，她抱了全程', 'many'],
  ['ferris-wheel', '音乐节的摩天轮'],
  ['camera', '前排实拍，未修图'],
  ['birthday-cake', '今年的生日蛋糕'],
  ['sparkles', ''],
  ['balloon', '应援气球铺满看台', 'many'],
  ['stadium', '开场前一小时，场馆外已经排满了'],
  ['studio-microphone', '录音棚的下午'],
  ['airplane', '落地就直奔现场'],
  ['wrapped-gift', '抽到了签名礼盒！'],
  ['rose', '谢幕时有人扔上台的'],
  ['sunset', '彩排间隙，天台的晚霞'],
  ['musical-keyboard', '弹唱那一段，全场都安静了'],
  ['hot-beverage', '签售会旁边的咖啡店，杯套是她'],
  ['teddy-bear', '官方小熊到家'],
  ['umbrella-with-rain-drops', '下着雨也没有人走', 'many'],
  ['clapper-board', '杀青那天'],
  ['cherry-blossom', '', 'many'],
  ['violin', '弦乐版太好听了'],
  ['rainbow', '雨停了，刚好开场'],
  ['magic-wand', '三千根应援棒一起亮', 'many'],
  ['bicycle', '骑车去看的灯箱'],
  ['fireworks', '跨年零点'],
  ['books', '她读过的那几本，借回来了', 'many'],
  ['ringed-planet', '自己画的巡演主视觉'],
  ['soft-ice-cream', '同款海盐味'],
  ['night-with-stars', '散场以后的江边'],
  ['artist-palette', '画了三个晚上，喜欢请拿走'],
  ['headphone', '循环到第一百遍'],
  ['crescent-moon', '散场的时候月亮刚好出来'],
  ['ticket', '集齐巡演的票根', 'many'],
  ['tulip', '给她种的花开了', 'many'],
]
/**
 * All sides are even, because `ads` is drawn at half size: 1080x1350 becomes 540x675.
 */
const SHAPES = ['1080x1440', '1080x1080', '1440x1080', '1080x1620', '1080x1350'] as const

/**
 * The pictures with camera data share this one object, so it must not be changed in place.
 */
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

/**
 * Each call takes a new id, so the same `tagid` on two pictures still gives two tags that can be
 * told apart.
 */
export const newTag = (userid: number, tagid: number, name: string, x: number, y: number) =>
  ({ id: nextId('pictureTag', 4001), tagid, name, userid, pos: { x, y } }) satisfies StoredTag

function picture(starid: number, index: number, post: number): StoredPicture {
  const id = nextId('picture', 6001)
  // A step of 5 shares no factor with the 36 posts, so 36 pictures in a row all differ. Post 8
  // gives 40, which wraps to entry 4.
  const [emoji, marks, view = 'near'] = pick(POSTS, post * 5)
  const size = pick(SHAPES, index * 3 + starid)
  const [width = 0, height = 0] = size.split('x').map(Number)
  const isOwnWork = DRAWN.includes(emoji)
  // The added term moves the order by one after every six pictures. Without it, index 6 would give
  // 30 and fall to the first fan again, as index 0 did. With it, 31 leads to the second.
  const userid = isOwnWork ? PAINTER : pick(FANS, index * 5 + Math.floor(index / 6))
  // True for index 2, 9, 16 and so on. Quality and camera data go together, as they do for posted
  // pictures.
  const isGood = index % 7 === 2
  return {
    id,
    starid,
    userid,
    ads: art(emoji, `${width / 2}x${height / 2}`, id, view),
    src: art(emoji, size, id, view),
    lsize: { width, height },
    marks,
    // The index separates pictures of the same hour.
    stime: hoursBack((index + 1) * 7, index),
    issquare: index % 9 === 4 ? 0 : 1,
    quality: isGood ? 1 : 0,
    original: isOwnWork ? 1 : 0,
    attribute: isGood ? CAMERA : {},
    // Tag ids differ between the stars.
    tags: [
      ...(index % 2 ? [] : [newTag(userid, starid === 1 ? 1 : 2, '生日灯箱', 380, -420)]),
      ...(index % 3 ? [] : [newTag(userid, starid === 1 ? 3 : 4, '巡演现场', 120, -160)]),
    ],
  }
}

/** Newest first. */
export const samplePictures = (): StoredPicture[] =>
  [
    ...Array.from({ length: 45 }, (_, index) => picture(1, index, index)),
    ...Array.from({ length: 12 }, (_, index) => picture(XINGHE, index, 45 + index)),
  ].sort((one, other) => other.stime - one.stime)
