import type { MallGoods } from '@/areas/mall/mallRecord'
import type { PicturePost } from '@/areas/star/mediav2Srv'
import { HOUR } from '@/libs/core/dates'
import { area, number, page, refuse } from './area'
import { seconds } from './clock'
import { art } from './db'

const EMOJIS = ['sunflower', 'guitar', 'teddy-bear', 'metro', 'studio-microphone', 'panda', 'rose']
const SHAPES = ['400x400', '400x520', '480x320', '360x640', '400x300']
const TEXTS = [
  '演唱会限定小熊，只拆封看过',
  '第一次画吉他，给今天的舞台',
  '人民广场站的灯箱明天上线，路过的记得拍照！',
  '后援会海报',
  '<img src=x onerror=alert(1)>',
]
const NICKS = ['小满', '一只栗子', '阿夏', '木木']

const pick = <Item>(items: readonly Item[], index: number) => items[index % items.length]!

const speaker = (index: number) => ({
  userid: index + 1,
  nick: pick(NICKS, index),
  avatar: art(pick(['cat-face', 'chestnut', 'rabbit-face', 'bear'], index)),
})

/** Returns a post that also has the fields of goods and other rows. */
function sample(index: number): PicturePost & MallGoods & { price: number } {
  const size = pick(SHAPES, index * 7)
  const [width, height] = size.split('x').map(Number)
  const lsize = { width: width!, height: height! }
  return {
    id: index + 1,
    starid: 1,
    userid: 1,
    src: '',
    ads: art(pick(EMOJIS, index), size),
    lsize,
    marks: pick(TEXTS, index),
    name: pick(TEXTS, index),
    // Some goods have no picture size.
    adssize: index % 3 ? lsize : undefined,
    shop: { name: '官方周边', logo: '/static/image/logo.png' },
    stime: seconds() - index * HOUR,
    likes: (index * 37) % 900,
    islike: Number(index % 4 === 1),
    comments: index % 12,
    quality: index % 9 === 2,
    original: index % 11 === 3,
    price: 49 + index,
    list: Array.from({ length: index % 12 }, (_, line) => ({
      id: line + 1,
      userid: line + 1,
      user: speaker(line),
      text: pick(TEXTS, index + line),
      stime: seconds(),
      likes: 0,
      islike: 0,
      comments: 0,
    })),
  }
}

/**
 * Rows for the page that shows the shared components. The page sets their number, and can request a refusal.
 */
area({
  '/pieces/rows': ({ body }) => {
    if (body.refused) refuse('')
    return { list: page([...Array(number(body.total)).keys()], body).map(sample) }
  },
})
