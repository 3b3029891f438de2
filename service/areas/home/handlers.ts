/*
 * Answers the home tab's requests for adverts, past splash stars and videos, and adds colours,
 * tiles and star content to the home page. Adverts sit in a fixed table keyed by placement number.
 * Days won by stations come from `splashDays` and are looked up on request: on its day a won star
 * replaces the standard splash adverts, and afterwards it stays in the history among the sample
 * stars. The home page part is registered as a function, so a switch flipped by staff shows in the
 * next response.
 */
import { DAY, HOUR } from '@/libs/core/dates'
import type { HomeData, HomeGrid } from '@/state/configSrv'
import type { Advert } from '@/state/userRecord'
import { area, number, page } from '../../core/area'
import { art, poster, records } from '../../core/db'
import { seconds } from '../../core/clock'
import { CHECK_IN_COINS } from '../daily/dailyTasks'
import { boxes, switches } from './boxes'
import { addToHome, splashDays } from './homeData'
import { sampleEvents, sampleSplashes, sampleVideos } from './samples'

const splash = (emoji: string, headline: string, line: string): Advert => ({
  ads: poster(emoji, '750x1334', headline, line),
  lads: poster(emoji, '750x1424', headline, line),
})

/** The headline in an advert's picture is also its title, for screen readers. */
const advert = (
  emoji: string,
  size: string,
  title: string,
  line: string,
  link: string,
): Advert => ({
  ads: poster(emoji, size, title, line),
  title,
  link,
})

/**
 * These numbers must match the `ostype` that clients send to `/ads`, since that value is used
 * directly as the key of `adverts`. `SPLASH` also decides whether won days are looked up.
 */
const SPLASH = 1
const FLOATING = 2
const CAROUSEL = 3
const BANNER = 4
const MARKET = 5
const MALL = 6

/** Adverts by placement. */
const adverts = new Map<number, Advert[]>([
  [
    SPLASH,
    [
      splash('birthday-cake', '林夏 25 岁生日季', '一起点亮这座城市'),
      splash('sparkles', '星河演唱会', '8 月 18 日 · 上海'),
    ],
  ],
  [
    FLOATING,
    [
      {
        ads: `${art('wrapped-gift', '96x96')}?bare`,
        title: 'Kiv币广场',
        link: '/pages/index/plaza/index',
        issignin: 1,
      },
    ],
  ],
  [
    CAROUSEL,
    [
      advert(
        'sunflower',
        '1050x408',
        '生日应援季',
        '和 3,218 位伙伴一起点亮城市',
        '/pages/idols/list',
      ),
      advert(
        'teddy-bear',
        '1050x408',
        '闲置周边不吃灰',
        '平台担保，放心转手',
        '/pages/market/index',
      ),
      advert('newspaper', '1050x408', '小Kiv说', '订单不见了?三步找回来', '/pages/index/article'),
      advert(
        'yellow-heart',
        '1050x408',
        '以他之名，做件好事',
        '公益屋新项目上线',
        '/pages/benefit/index',
      ),
      advert(
        'tangerine',
        '1050x408',
        '爱心助农',
        '买柚子，以他之名认领一棵树',
        '/pages/activity/welfare/index',
      ),
      advert(
        'dog-face',
        '1050x408',
        '毛孩子的一餐',
        '以他之名，喂饱流浪猫狗',
        '/pages/activity/petfood/index',
      ),
      advert('cat-face', '1050x408', '宠物免费领养', '它们在等一个家', '/pages/activity/petsite'),
      advert(
        'yen-banknote',
        '1050x408',
        '支付宝免单季',
        '每天都有人不花一分钱',
        '/pages/activity/alipay_free',
      ),
      advert(
        'mobile-phone',
        '1050x408',
        '粉丝专属流量卡',
        '追现场直播不怕没流量',
        '/pages/activity/mzone',
      ),
    ],
  ],
  [
    BANNER,
    [
      {
        ...advert(
          'coin',
          '1050x240',
          '每日签到领 Kiv币',
          `一次${CHECK_IN_COINS}点，天天都有`,
          '/pages/star/fans/task',
        ),
        issignin: 1,
      },
    ],
  ],
  [
    MARKET,
    [
      advert(
        'yellow-heart',
        '1050x240',
        '旧物换新生，义卖献爱心',
        '所得款项以他之名捐出',
        '/pages/activity/oldpay/index?starid=1&id=8',
      ),
    ],
  ],
  [
    MALL,
    [
      advert('sunflower', '1050x420', '生日季新品', '官方授权，限时包邮', '/pages/mall/shop?id=1'),
      advert('milky-way', '1050x420', '星河文创', '把星星写进每一天', '/pages/mall/shop?id=2'),
    ],
  ],
])

type Tile = [name: string, emoji: string, link: string, more?: { isindex?: 1; islogin?: 1 }]

/**
 * `heading` names the picture on the left and isn't shown as text. Spreading an absent `more` adds
 * nothing, so a tile without flags has no `isindex` or `islogin` key.
 */
const grid = (heading: string, tiles: Tile[]): HomeGrid => ({
  left: { img: `${art(heading, '120x120')}?bare` },
  item: tiles.map(([name, emoji, link, more]) => ({
    name,
    ads: `${art(emoji, '120x120')}?bare`,
    link,
    ...more,
  })),
})

// Evaluated for each response, which keeps switches and times current: the bedtime chat began an
// hour ago and the morning greeting just now. Objects are merged by key with those of other areas,
// but an array such as `starMedias` replaces the value from parts registered earlier. `starVideo`
// and `starFans` are the first samples of their kinds, with ids 200 and 300.
addToHome((): HomeData => ({
  color: { btn: '#ffd300', font: '#313131' },
  ioscheck: boxes.ioscheck ? 1 : 0,
  toolset: grid('toolbox', [
    ['发起经费', 'megaphone', '/pages/idols/explain', { islogin: 1 }],
    ['应援资源', 'metro', '/pages/resource/index', { isindex: 1 }],
    ['应援账单', 'ledger', '/pages/idols/bill/list'],
    ['周边定制', 't-shirt', '/pages/market/customize'],
    ['Kiv货站', 'package', '/pages/index/kmall', { islogin: 1 }],
    ['安心应援', 'shield', '/pages/idols/securely_explain'],
    ['技能市场', 'artist-palette', '/pages/skill/index'],
    ['帮助中心', 'light-bulb', '/pages/helpcenter/index'],
  ]),
  fansclub: grid('star', [
    ['明星社区', 'sparkles', '/pages/star/index'],
    ['每日任务', 'check-mark-button', '/pages/star/fans/task', { islogin: 1 }],
    ['Kiv币广场', 'coin', '/pages/index/plaza/index'],
    ['公益屋', 'yellow-heart', '/pages/benefit/index'],
    ['会客厅', 'studio-microphone', '/pages/star/broadcast/index'],
    ['粉丝榜', 'trophy', '/pages/star/fans/rank'],
    ['许愿池', 'dizzy', '/pages/activity/vow'],
    ['专辑榜', 'optical-disk', '/pages/star/album/index'],
  ]),
  hiddenModule: { starPlatRank: 1, ...switches() },
  starMedias: [],
  boxIcon: {},
  starConfig: {
    starEvents: sampleEvents(),
    bedtimeChat: {
      images: [art('crescent-moon', '640x480'), art('bear', '640x480')],
      stime: seconds() - HOUR,
      text: '今晚聊聊：第一次去现场，你带了什么？',
      score: 3218,
      link: '/pages/star/anony/index',
    },
    morningSaid: {
      images: [art('sunrise', '1050x560')],
      stime: seconds(),
      text: '早安，今天也要好好吃饭呀。',
      link: '/pages/star/starshow/detail?s=6',
    },
    starVideo: sampleVideos(2, 12)[0],
    starFans: sampleVideos(3, 7)[0],
  },
}))

const splashes = records(() => ({ list: sampleSplashes() }))
/**
 * Drops won days that still lie in the future. A star whose `stime` equals the current second
 * already counts.
 */
const wonSoFar = () => splashDays.won().filter(({ stime }) => stime <= seconds())

area({
  '/ads': ({ body }) => {
    const place = number(body.ostype)
    // A won day lasts from `stime` up to, but not including, `stime + DAY`. If several match, the
    // first in the order of `won()` is used. For other placements `today` is `false`, so the table
    // is used.
    const today = place === SPLASH && wonSoFar().find(({ stime }) => seconds() < stime + DAY)
    // A placement number without an entry gives an empty list, not an error.
    return { ads: today ? [today] : (adverts.get(place) ?? []) }
  },

  '/indexv2/openads': ({ body }) => {
    // Spreading builds a new array, so sorting in place leaves `splashes.list` in its own order.
    const stars = [...wonSoFar(), ...splashes.list].sort((one, other) => other.stime - one.stime)
    // Numbering comes before paging, so a star's number doesn't depend on the page it lands on.
    // With 25 samples and 2 won days, the newest gets 27 - 0 = 27 and the oldest 27 - 26 = 1.
    const list = stars.map((star, index) => ({ ...star, periods: stars.length - index }))
    return { list: page(list, body) }
  },

  '/indexv2/starShow': ({ body }) => ({
    list: page(number(body.ostype) === 2 ? sampleVideos(2, 12) : sampleVideos(3, 7), body),
  }),
})
