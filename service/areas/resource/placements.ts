import { FIXED_PRICE, type ResourceRecord } from '@/areas/resource/resourceRecord'
import { art, nextId } from '../../core/db'

/** Sample support placements by city. */

/** Names by type number. */
export const TYPES: Record<number, string> = {
  1: '地铁广告',
  2: '公交广告',
  3: '户外大屏',
  4: '影院广告',
  5: '机场高铁',
  6: '商场楼宇',
  7: '咖啡奶茶',
  8: '便利店',
  9: '灯光秀',
}

/** Regions with their cities by key. The index of a region is its id. */
export const REGIONS: readonly (readonly [region: string, cities: Record<string, string>])[] = [
  ['华东', { 310000: '上海', 320100: '南京', 320500: '苏州', 330100: '杭州', 350200: '厦门' }],
  ['华北', { 110000: '北京', 120000: '天津', 370200: '青岛' }],
  ['华南', { 440100: '广州', 440300: '深圳', 460200: '三亚' }],
  ['华中', { 410100: '郑州', 420100: '武汉', 430100: '长沙' }],
  ['西南', { 500000: '重庆', 510100: '成都', 530100: '昆明' }],
  ['西北', { 610100: '西安' }],
  ['东北', { 210100: '沈阳', 230100: '哈尔滨' }],
]

interface Kind extends Partial<Pick<ResourceRecord, 'minsize' | 'iscdate' | 'optype'>> {
  type: number
  name: string
  /** Pictures, used in turn by the placements of this kind. */
  emojis: string[]
  unit: string
  /** Description of the placement. */
  about: string
}

const byDay = { unit: '天', iscdate: 1 }
const byTalk = { unit: '', optype: 1 }

const KINDS = {
  lightbox: {
    type: 1,
    name: '12 封灯箱',
    emojis: ['metro', 'tram', 'light-rail'],
    unit: '套/天',
    about: '站台对面的大幅灯箱，候车时一抬头就能看到。',
  },
  pillar: {
    type: 1,
    name: '站厅包柱',
    emojis: ['train', 'metro'],
    unit: '根/天',
    about: '站厅中央四面包柱，进出站都会经过，适合拍照打卡。',
  },
  corridor: {
    type: 1,
    name: '换乘长廊',
    emojis: ['station'],
    about: '换乘通道整面墙，可以放下一整组照片。',
    ...byDay,
  },
  bus: {
    type: 2,
    name: '车身广告',
    emojis: ['bus', 'trolleybus', 'oncoming-bus', 'minibus'],
    unit: '辆/天',
    about: '双侧车身全彩喷绘，沿线路穿过市中心。',
  },
  shelter: {
    type: 2,
    name: '候车亭灯箱',
    emojis: ['bus-stop'],
    unit: '块/天',
    about: '夜间亮灯到 23:00，行人和车流都能看到。',
  },
  screen: {
    type: 3,
    name: '户外大屏',
    emojis: [
      'cityscape-at-dusk',
      'television',
      'bridge-at-night',
      'cityscape',
      'night-with-stars',
      'sunset',
    ],
    about: '每天 8:00 至 22:00 轮播，每次 15 秒，不少于 120 次。',
    ...byDay,
  },
  cinema: {
    type: 4,
    name: '映前广告',
    emojis: ['film-projector', 'popcorn', 'film-frames', 'cinema'],
    unit: '厅/天',
    about: '每场正片前播放 15 秒，提供上刊照片。',
  },
  airport: {
    type: 5,
    name: '到达层灯箱',
    emojis: ['airplane-arrival', 'airplane-departure', 'luggage'],
    unit: '套/天',
    about: '行李提取厅旁的连排灯箱，接机必经之路。',
  },
  train: {
    type: 5,
    name: '候车厅大屏',
    emojis: ['high-speed-train', 'bullet-train'],
    about: '检票口上方 LED 大屏，每 5 分钟播放一次。',
    ...byDay,
  },
  mall: {
    type: 6,
    name: '中庭吊旗',
    emojis: ['department-store', 'shopping-bags'],
    unit: '面/天',
    minsize: 10,
    about: '双面吊旗，从一楼到五楼都能看到。',
  },
  lift: {
    type: 6,
    name: '电梯海报',
    emojis: ['office-building'],
    unit: '块/天',
    minsize: 20,
    about: '写字楼与住宅楼的电梯轿厢，每天至少看四遍。',
  },
  coffee: {
    type: 7,
    name: '咖啡杯套',
    emojis: ['hot-beverage', 'croissant'],
    unit: '个/天',
    minsize: 500,
    about: '门店当天的外带饮品统一使用定制杯套，可配合打卡活动。',
  },
  tea: {
    type: 7,
    name: '奶茶杯贴',
    emojis: ['bubble-tea', 'cup-with-straw'],
    unit: '张/天',
    minsize: 300,
    about: '防水杯贴，圆形或异形裁切，送一张店内立牌。',
  },
  store: {
    type: 8,
    name: '收银屏',
    emojis: ['convenience-store', 'shopping-cart'],
    unit: '台/天',
    about: '收银台顾客屏全天轮播，便利店 24 小时营业。',
  },
  drones: {
    type: 9,
    name: '无人机灯光秀',
    emojis: ['fireworks', 'sparkler'],
    about: '300 架起，可定制生日祝福和应援色，需提前 30 天报批。',
    ...byTalk,
  },
  tower: {
    type: 9,
    name: '地标点亮',
    emojis: ['night-with-stars', 'bridge-at-night', 'red-paper-lantern', 'classical-building'],
    about: '整点点亮应援色与祝福文字，档期以场地确认为准。',
    ...byTalk,
  },
} satisfies Record<string, Kind>

/** `price` is in yuan per unit and day, `hzprice` the one for certified stations. It defaults to `price`. */
type Place = [kind: keyof typeof KINDS, place: string, price: number, hzprice?: number]

const PLACES: Record<string, Place[]> = {
  上海: [
    ['lightbox', '人民广场站', 4800, 4200],
    ['corridor', '徐家汇站', 9600, 8600],
    ['screen', '南京东路步行街', 18000, 15800],
    ['coffee', '静安区 12 家门店', 1.25, 1.05],
    ['train', '虹桥火车站', 12800, 11500],
    ['pillar', '静安寺站', 6150, 5500],
    ['store', '陆家嘴商圈', 35, 28],
    ['drones', '黄浦江畔', 0],
    ['cinema', '五角场影城', 180, 150],
  ],
  北京: [
    ['screen', '三里屯', 22000, 19800],
    ['lightbox', '国贸站', 5600, 4980],
    ['bus', '1 路', 320, 280],
    ['airport', '大兴机场', 8800, 7900],
    ['tea', '五道口 8 家门店', 0.85, 0.7],
    ['cinema', '朝阳大悦影城', 220, 190],
    ['lift', '望京写字楼', 12, 9.5],
  ],
  广州: [
    ['bus', '珠江新城 B2 路', 260, 225],
    ['pillar', '体育西路站', 5200, 4600],
    ['tower', '珠江两岸', 0],
    ['tea', '北京路 10 家门店', 0.8, 0.65],
    ['shelter', '天河路', 98, 85],
    ['mall', '天河城', 45, 38],
  ],
  成都: [
    ['screen', '春熙路', 15600, 13800],
    ['lightbox', '天府广场站', 3900, 3400],
    ['coffee', '太古里 6 家门店', 1.1, 0.9],
    ['bus', '3 路双层巴士', 380, 330],
    ['mall', '金融城购物中心', 42, 36],
    ['shelter', '人民南路', 76],
  ],
  杭州: [
    ['coffee', '西湖边 9 家门店', 1.2, 0.98],
    ['train', '杭州东站', 9800, 8800],
    ['lightbox', '龙翔桥站', 4200, 3700],
    ['drones', '钱塘江畔', 0],
    ['store', '湖滨商圈', 32, 26],
  ],
  深圳: [
    ['lift', '科技园写字楼', 11, 8.8],
    ['corridor', '福田站', 8800, 7900],
    ['screen', '华强北', 13200, 11600],
    ['airport', '宝安机场', 7600],
    ['store', '南山商圈', 33, 27],
    ['tower', '市民中心', 0],
  ],
  武汉: [
    ['tower', '长江大桥', 0],
    ['lightbox', '江汉路站', 3200, 2800],
    ['bus', '轮渡专线', 210, 180],
    ['tea', '楚河汉街 7 家门店', 0.75, 0.6],
    ['cinema', '光谷影城', 130, 110],
  ],
  重庆: [
    ['pillar', '李子坝站', 3600, 3100],
    ['screen', '解放碑', 16800, 14900],
    ['shelter', '观音桥', 82, 70],
    ['drones', '两江交汇处', 0],
    ['mall', '南坪购物中心', 39, 33],
  ],
  南京: [
    ['cinema', '新街口影城', 150, 128],
    ['lightbox', '新街口站', 3980, 3500],
    ['bus', '游 1 路', 230, 200],
    ['coffee', '玄武湖 5 家门店', 1.15, 0.95],
    ['train', '南京南站', 8600],
  ],
  西安: [
    ['tower', '大唐不夜城', 0],
    ['lightbox', '钟楼站', 3300, 2900],
    ['screen', '小寨', 9800, 8600],
    ['tea', '回民街 6 家门店', 0.7, 0.58],
  ],
  长沙: [
    ['tea', '五一广场 15 家门店', 0.78, 0.6],
    ['screen', '国金街', 12600, 11000],
    ['pillar', '五一广场站', 3500, 3000],
    ['drones', '橘子洲', 0],
  ],
  苏州: [
    ['shelter', '金鸡湖大道', 68, 58],
    ['lightbox', '观前街站', 2900, 2500],
    ['coffee', '平江路 4 家门店', 1.3, 1.1],
  ],
  厦门: [
    ['store', '中山路商圈', 28, 23],
    ['airport', '高崎机场', 5200, 4600],
    ['bus', '环岛路观光线', 240, 205],
  ],
  天津: [
    ['lightbox', '滨江道站', 2800, 2400],
    ['mall', '和平路购物中心', 36, 30],
    ['train', '天津站', 6800],
  ],
  青岛: [
    ['bus', '海滨 26 路', 190, 165],
    ['screen', '五四广场', 8800, 7700],
  ],
  三亚: [
    ['airport', '凤凰机场', 6600, 5900],
    ['mall', '海棠湾免税城', 58],
  ],
  郑州: [
    ['train', '郑州东站', 7200, 6400],
    ['lift', '郑东新区写字楼', 8, 6.5],
    ['cinema', '二七影城', 98, 82],
  ],
  昆明: [
    ['lift', '南屏街写字楼', 7.5, 6],
    ['lightbox', '东风广场站', 2100, 1800],
  ],
  沈阳: [
    ['mall', '中街购物中心', 33, 27],
    ['lightbox', '青年大街站', 2300, 1980],
  ],
  哈尔滨: [
    ['screen', '中央大街', 7600, 6600],
    ['tower', '冰雪大世界', 0],
    ['store', '索菲亚商圈', 22, 18],
  ],
}

const paragraph = (words: string) => `<p>${words}</p>`

function placement(adress: string, [kind, place, price, hzprice = price]: Place): ResourceRecord {
  const { type, emojis, name, about, ...terms }: Kind = KINDS[kind]
  const emoji = emojis[nextId(`placement ${kind}`, 0) % emojis.length]!
  const title = `${place} ${name}`
  const typens = TYPES[type]!
  const id = nextId('resource')
  return {
    id,
    title,
    ads: art(emoji, '600x400', id),
    pics: [emoji, 'camera-with-flash', 'birthday-cake'].map((picture) =>
      art(picture, '750x500', id),
    ),
    adress,
    typens,
    type,
    desc: [
      `${adress} · ${place}。${about}`,
      '价格包含制作与上刊，画面请在投放前 7 天提交，下刊后提供照片。',
      '画面需通过媒体方审核，<a href="/pages/helpcenter/index">查看素材要求</a>。',
    ]
      .map(paragraph)
      .join(''),
    optype: FIXED_PRICE,
    price,
    hzprice,
    minsize: 0,
    iscdate: 0,
    sharetext: `我正在 @Zelvo 资源部看「${title}」，一起来应援吧！`,
    ...terms,
  }
}

/** Alternates between the cities, so that the first rows show the variety. */
export function samplePlacements(): ResourceRecord[] {
  const most = Math.max(...Object.values(PLACES).map(({ length }) => length))
  return Array.from({ length: most }, (_, index) => index).flatMap((index) =>
    Object.entries(PLACES)
      .filter(([, places]) => places[index])
      .map(([city, places]) => placement(city, places[index]!)),
  )
}
