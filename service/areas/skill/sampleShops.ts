/*
 * Builds the shops that exist before any user opens one, from a fixed table of nicknames, titles,
 * emoji names and services. sampleShops maps the rows to new Shop objects, draws their ids from
 * the counters of the database and passes the service tuples through toService, which also decides
 * whether a service is on offer. The category ids fill the ostype of the tuples. Times count back
 * from the current clock, so the shops keep the same age whenever they are built.
 */
import { LISTED, TAKEN_DOWN, type ServiceItem } from '@/areas/skill/skillRecord'
import { DAY } from '@/libs/core/dates'
import { seconds } from '../../core/clock'
import { art, idOf, nextId } from '../../core/db'
import type { Shop } from './skill'

/** Shops of the sample users. 一只栗子 has none yet. */

/** Category ids. */
export const [RETOUCH, CUT, POSTER, TEXT, JOURNAL] = [1, 2, 3, 4, 6] as const

type Sample = [title: string, emoji: string, ostype: number, price: number, desc: string]

/**
 * The order of rows matters: ids are drawn in this order, and the index sets the age of a shop.
 * The nickname is more than a label, since it finds the owner through idOf and serves as key in
 * KNOWN.
 */
const samples: [nickname: string, title: string, emoji: string, services: Sample[]][] = [
  [
    '林夏应援站',
    '林夏应援站 · 视觉组',
    'sunflower',
    [
      [
        '应援视频剪辑',
        'film-frames',
        CUT,
        88,
        '1 分钟以内，含字幕和转场。\n素材请打包好，三天出片，可改两次。',
      ],
      [
        '生日海报设计',
        'birthday-cake',
        POSTER,
        60,
        '竖版一张，交付可印刷的源文件。\n尺寸和文字请写在备注里。',
      ],
      ['手写应援文案', 'writing-hand', TEXT, 20, '不超过 200 字，当天交稿。'],
    ],
  ],
  [
    '林夏的小行星',
    '小行星设计室',
    'ringed-planet',
    [
      [
        '应援海报设计',
        'artist-palette',
        POSTER,
        120,
        '一稿两版，横竖各一张。\n商用字体已授权，放心去印。',
      ],
      ['巡演主视觉', 'milky-way', POSTER, 260, '含海报、票根和社交平台头图，工期七天。'],
      ['手幅排版', 'scroll', POSTER, 35, '按印厂模板排好，直接下单。'],
      ['生日短片剪辑', 'clapper-board', CUT, 180, '3 分钟以内，配乐请自备授权。'],
    ],
  ],
  [
    '阿柚',
    '阿柚的文字铺',
    'tangerine',
    [
      ['应援口号', 'megaphone', TEXT, 15, '一次给五句，押韵，适合全场一起喊。'],
      ['万字生日长信', 'love-letter', TEXT, 99, '先聊二十分钟，再动笔。一周内交稿。'],
      ['大字横幅设计', 'performing-arts', POSTER, 45, '远处也看得清的大字，附颜色建议。'],
    ],
  ],
  [
    '北北',
    '北北修图',
    'penguin',
    [
      ['路透图精修', 'camera-with-flash', RETOUCH, 39, '调色、去路人、补光，九张起修。'],
      ['拼图排版', 'framed-picture', RETOUCH, 12, '九宫格或长图，两小时内交。'],
      ['小卡设计', 'sparkles', POSTER, 25, '正反两面，留好出血。'],
    ],
  ],
  [
    '拾光',
    '拾光影像',
    'camera',
    [
      ['演唱会直拍调色', 'video-camera', CUT, 66, '4K 素材也可以，保留原声。'],
      ['胶片感修图', 'film-frames', RETOUCH, 18, '按张计价，可以先试一张。'],
      ['纪念册封面', 'open-book', POSTER, 80, '硬壳或软皮都做过，附书脊。'],
    ],
  ],
  [
    '周屿的岛',
    '岛上手账店',
    'desert-island',
    [
      [
        '应援手账内页',
        'notebook-with-decorative-cover',
        JOURNAL,
        28,
        '一套六页，可打印的清晰大图。',
      ],
      ['贴纸设计', 'rainbow', POSTER, 30, '一版十二枚，已画好刀线。'],
    ],
  ],
  [
    '青提',
    '青提画画',
    'grapes',
    [
      ['Q版头像', 'paintbrush', JOURNAL, 50, '半身，白底，可作头像和小卡。'],
      ['手绘海报', 'crayon', POSTER, 150, '水彩手绘后扫描，原稿可以寄给你。'],
    ],
  ],
  [
    '阿海',
    '阿海剪片子',
    'water-wave',
    [
      ['混剪踩点', 'musical-notes', CUT, 55, '30 秒以内，卡点准。'],
      ['灯牌字体设计', 'light-bulb', POSTER, 40, '按灯珠间距排好，商家可直接做。'],
    ],
  ],
  [
    '小林同学',
    '小林的手账本',
    'notebook',
    [
      ['追星手账排版', 'ledger', JOURNAL, 22, '把票根和照片寄来，或发扫描件。'],
      ['门票纪念海报', 'ticket', POSTER, 33, '每场一张，座位号也写上去。'],
    ],
  ],
  [
    '小满',
    '小满画海报',
    'cat-face',
    [['应援海报设计', 'artist-palette', POSTER, 60, '下班后画，一周一张。']],
  ],
]

/** Shop ids that the sample orders refer to. */
const KNOWN: Record<string, string> = { 林夏的小行星: 'poster-31c' }

/** Services that are currently not on offer. */
const PAUSED = ['手写应援文案']

/**
 * The idstr joins the emoji name and the id in base 36, so id 8501 with film-frames gives
 * film-frames-6k5. Several services share an emoji, and the id keeps their idstr apart. PAUSED is
 * matched by title, so a renamed service needs the same change there.
 */
function toService([title, emoji, ostype, price, desc]: Sample): ServiceItem {
  const id = nextId('skillService', 8501)
  return {
    id,
    idstr: `${emoji}-${id.toString(36)}`,
    title,
    ostype,
    price,
    desc,
    ads: '',
    thumbs: [art(emoji, '750x500')],
    status: PAUSED.includes(title) ? 0 : 1,
  }
}

export const sampleShops = (): Shop[] =>
  samples.map(([nickname, title, emoji, services], index) => {
    const id = nextId('skillShop', 8301)
    // The first shop is 40 days old, the second 49.3 and the tenth 123.7. As top starts with the
    // same value, the market lists the shops in table order until one is refreshed.
    const stime = Math.round(seconds() - (40 + index * 9.3) * DAY)
    return {
      id,
      idstr: KNOWN[nickname] ?? `${emoji}-${id.toString(36)}`,
      userid: idOf(nickname),
      status: nickname === '小满' ? TAKEN_DOWN : LISTED,
      title,
      ads: art(emoji, '750x500'),
      thumbs: [],
      desc: '',
      price: 0,
      stime,
      top: stime,
      services: services.map(toService),
    }
  })
