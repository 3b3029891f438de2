/*
 * Generates sample events, splash stars and videos from a running index. Stars, templates and
 * pictures are picked by the index modulo the length of their list, so longer results start over
 * instead of running out. At least one star must exist, or reading its name fails.
 */
import { daysBack } from '../../core/clock'
import { art, poster } from '../../core/db'
import { clipAt } from '../../core/sampleMedia'
import { MARKET_PROJECT } from '../charity/catalogue'
import { findStars } from '../star/stars'

/** Sample events and videos of the stars on the home tab. */

const star = (index: number) => findStars()[index % findStars().length]!

const EVENTS = [
  ['巡演上海站收官', 'microphone', '三小时，二十六首歌。', '/pages/index/starVideo/starFans?s=3'],
  [
    '生日应援点亮六座城市',
    'birthday-cake',
    '灯箱、公交、地铁，一路都是你。',
    '/pages/resource/classic',
  ],
  [
    '公益图书角落成',
    'books',
    '第一批孩子已经借走了书。',
    `/pages/benefit/detail?id=${MARKET_PROJECT.id}`,
  ],
  ['新专辑预售开启', 'optical-disk', '首日售出七千张。', '/pages/star/album/index'],
  ['电影杀青', 'clapper-board', '四个月，两座城市。', '/pages/star/broadcast/index'],
  ['首次跨年舞台', 'fireworks', '零点的第一首歌。', '/pages/index/starVideo/starFans?s=2'],
] as const

export const sampleEvents = () =>
  Array.from({ length: 12 }, (_, index) => {
    // Twelve events share six templates: event 6 reuses template 0, but with another star unless
    // the number of stars divides 6.
    const [title, emoji, remark, link] = EVENTS[index % EVENTS.length]!
    const { star: name } = star(index)
    return {
      title: `${name}${title}`,
      ads: art(emoji, '1080x540'),
      remark,
      link,
      addtime: daysBack(index * 40, index + 1),
    }
  })

/** Stars that the splash screen has shown so far. */
export const sampleSplashes = () =>
  Array.from({ length: 25 }, (_, index) => {
    const { star: name } = star(index)
    // Entries run from newest to oldest, 29 days apart: index 0 is 3 days back, index 24 is 24 *
    // 29 + 3 = 699.
    return {
      ads: poster(['sunflower', 'sparkles', 'rose', 'balloon'][index % 4]!, '750x1334', name),
      star: name,
      stime: daysBack(index * 29 + 3, index + 1),
    }
  })

const FILMS = ['sunrise', 'microphone', 'balloon', 'bouquet', 'fireworks', 'guitar']

/** Videos of greetings by stars (2) or made by fans (3). Events link to them, so each star with an event has one. */
export const sampleVideos = (kind: number, count: number) =>
  Array.from({ length: count }, (_, index) => {
    const { star: name, avatar } = star(index)
    // Adding `kind` shifts the pictures, so the first greeting gets `balloon` and the first fan
    // video `bouquet`.
    const emoji = FILMS[(index + kind) % FILMS.length]!
    // Ids of the two kinds stay distinct while `count` is at most 100; a greeting with index 100
    // would get 300, the first fan id.
    return {
      id: kind * 100 + index,
      title: kind === 2 ? `${name}祝大家冬天快乐` : `${name}舞台混剪`,
      src: clipAt(emoji),
      ads: art(emoji, '1280x720'),
      star: name,
      avatar,
      addtime: daysBack((index + 1) * 2, kind + index),
    }
  })
