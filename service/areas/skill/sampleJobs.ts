import { DISPUTED } from '@/areas/help/ticketRecord'
import { CLOSED, KIND, PAID, REFUNDED, REFUNDING } from '@/areas/order/orderRecord'
import { isSkillOrder, LISTED, TAKEN_DOWN, WAITING } from '@/areas/skill/skillRecord'
import { HOUR } from '@/libs/core/dates'
import { hoursBack, seconds } from '../../core/clock'
import { art, idOf } from '../../core/db'
import { agree, openDispute } from '../help/tickets'
import { changeOrder, findOrders, type Order } from '../order/orders'
import { paidBefore } from '../order/pastOrders'
import { newJob, newJobId, type Job } from './job'
import { CUT, JOURNAL, POSTER, RETOUCH, TEXT } from './sampleShops'
import type { Shop } from './skill'

/** Sample jobs: tasks on the board, tasks of 小满 in each state, and purchased services. */

const ago = (hours: number) => Math.round(seconds() - hours * HOUR)

type About = [title: string, emoji: string, ostype: number, price: number, desc: string]

interface When {
  /** Hours since the start, and days until the end. */
  hours: number
  days?: number
}

function job(about: About, known: When & Partial<Job> & Pick<Job, 'userid'>): Job {
  const [title, emoji, ostype, price, desc] = about
  const { hours, days = 20, ...more } = known
  const id = newJobId()
  return newJob({
    id,
    title,
    ostype,
    price,
    desc,
    idstr: `${emoji}-${id.toString(36)}`,
    ads: emoji && art(emoji, '750x500', id),
    expire: ago(-days * 24),
    stime: hoursBack(hours, id),
    candidates: more.opuserid ? [more.opuserid] : [],
    ...more,
  })
}

/** The order line of a job. */
const lineOf = ({ id, idstr, title, ads, price }: Job) => ({
  itemid: id,
  idstr,
  name: title,
  ads,
  nums: 1,
  amount: price,
})

/** Adds the owner's paid order: the deposit of a task, or the price of a service. */
function pay(paid: Job): Job {
  const { id: refid, userid, title, original, stime } = paid
  const optype = original ? KIND.SERVICE : KIND.TASK
  const purchase = { optype, refid, title, items: [lineOf(paid)] }
  paidBefore(userid, purchase, (seconds() - stime) / HOUR)
  return paid
}

const board: [owner: string, hours: number, days: number, about: About][] = [
  [
    '林夏的小行星',
    2,
    9,
    ['演唱会路透调色', 'stadium', RETOUCH, 80, '三十张左右，想要温柔一点的暖色。'],
  ],
  [
    '阿柚',
    5,
    12,
    ['生日会手幅排版', 'scroll', POSTER, 45, '两款手幅，文案已经定好，印厂要 CMYK 文件。'],
  ],
  ['北北', 7, 6, ['巡演混剪 60 秒', 'film-frames', CUT, 120, '素材有 8 段直拍，配《夏日来信》。']],
  ['拾光', 11, 20, ['写一段应援口号', 'megaphone', TEXT, 20, '全场一起喊的，四句就好。']],
  [
    '周屿的岛',
    16,
    15,
    ['周屿生日海报', 'desert-island', POSTER, 150, '竖版，主色是海盐蓝，要留出赞助位。'],
  ],
  ['青提', 20, 8, ['票根手账内页', 'ticket', JOURNAL, 35, '一共六场，想排成一个长折页。']],
  ['阿海', 26, 18, ['直播录屏去水印字幕', 'television', CUT, 60, '两小时的直播，只要唱歌的部分。']],
  ['小林同学', 30, 5, ['小卡合影修图', 'framed-picture', RETOUCH, 15, '把桌面的反光去掉就行。']],
  [
    '林夏的小行星',
    33,
    25,
    ['入坑指南文案', 'open-book', TEXT, 66, '给新粉看的，两千字以内，语气轻松。'],
  ],
  [
    '阿柚',
    40,
    10,
    ['快闪店门头设计', 'convenience-store', POSTER, 300, '门头和两侧立牌，有现场尺寸图。'],
  ],
  ['北北', 47, 14, ['企鹅周边线稿', 'penguin', JOURNAL, 90, '做成贴纸用，八个动作。']],
  ['拾光', 52, 7, ['胶片扫描除尘', 'film-projector', RETOUCH, 40, '两卷 135，一共七十张。']],
  ['周屿的岛', 60, 30, ['岛民证模板', 'identification-card', POSTER, 55, '能自己填名字和编号。']],
  ['青提', 66, 11, ['水彩过程视频剪辑', 'artist-palette', CUT, 70, '加速到一分钟，配轻音乐。']],
  ['阿海', 72, 9, ['应援车车身文案', 'bus', TEXT, 50, '左右两侧各一句，远看也读得完。']],
  ['小林同学', 80, 16, ['手账封面烫金图', 'notebook', JOURNAL, 48, '单色矢量，烫金版要用。']],
  [
    '林夏的小行星',
    90,
    13,
    ['星空灯海示意图', 'milky-way', POSTER, 110, '发给看台同学的，看一眼就知道怎么举灯。'],
  ],
]

/** Past tasks: finished, or expired without an executor. */
const past: [owner: string, executor: string, hours: number, about: About][] = [
  ['阿柚', '北北', 130, ['花墙现场照片精选', 'bouquet', RETOUCH, 88, '三百张里挑九张，再调色。']],
  ['北北', '', 400, ['跨年倒数短片', 'fireworks', CUT, 99, '十秒，倒数到零时出现队名。']],
  ['青提', '', 500, ['秋日歌会歌词本', 'maple-leaf', TEXT, 30, '整理成能打印的 A5 小册子。']],
]

/** Owners of all listed shops that design posters. They apply for the sample poster task. */
const designers = (shops: Shop[]) =>
  shops
    .filter(
      ({ status, services }) => status === LISTED && services.some((row) => row.ostype === POSTER),
    )
    .map(({ userid }) => userid)

function ownTasks(shops: Shop[]): Job[] {
  const [planets, whale, station] = ['林夏的小行星', '阿海', '林夏应援站'].map(idOf)
  const own = (hours: number, about: About, known: Partial<Job> & { days?: number } = {}) =>
    job(about, { hours, userid: idOf('小满'), ...known })

  const unpaid = own(1, ['生日手账内页', 'ledger', JOURNAL, 80, '六页，主题是向日葵。'], {
    status: WAITING,
    ischeck: 0,
  })
  const disputed = own(
    60,
    ['后援会横幅大字', 'performing-arts', POSTER, 45, '十米横幅，远处也要看得清。'],
    { opuserid: station, isoverpay: 1 },
  )
  const paid = [
    disputed,
    own(50, ['毕业季应援文案', 'graduation-cap', TEXT, 30, '三句短句，印在帆布袋上。'], {
      days: -1,
    }),
    own(44, ['接机视频剪辑', 'airplane', CUT, 120, '两分钟，把大家喊名字的声音留着。'], {
      opuserid: whale,
      isoverpay: 1,
      reported: ago(3),
    }),
    own(30, ['25 岁生日立牌图', 'birthday-cake', POSTER, 100, '等身立牌，脚下留出底座。'], {
      opuserid: planets,
    }),
    own(25, ['地铁灯箱备选稿', 'metro', POSTER, 70, '尺寸改了，先下架。'], { status: TAKEN_DOWN }),
    own(
      6,
      [
        '25 岁生日主海报',
        'sunflower',
        POSTER,
        150,
        '竖版 60×90，主色向日葵黄。\n要留出二维码的位置。',
      ],
      {
        candidates: designers(shops),
      },
    ),
  ].map(pay)

  const [order] = findOrders(({ refid, optype }) => refid === disputed.id && optype === KIND.TASK)
  dispute(order!, disputed, 5)
  return [unpaid, ...paid.reverse()]
}

/** Opens the owner's refund request. */
function dispute(order: Order, { id, userid, opuserid }: Job, hoursAgo: number) {
  const ticket = openDispute(
    {
      reftype: DISPUTED.JOB,
      refid: id,
      orderid: order.id,
      userid,
      refuserid: opuserid,
      title: '未按约定时间完成',
      data: '约好上周交稿，到现在还没有收到初稿。',
      attchs: [art('hourglass-not-done')],
    },
    ago(hoursAgo),
  )
  changeOrder(order, { status: REFUNDING, eventid: ticket.id, refund: ticket.title })
  return ticket
}

/** A purchased service of a shop. */
function sale(shop: Shop, title: string, userid: number, known: When & Partial<Job>): Job {
  const service = shop.services.find((row) => row.title === title)!
  const { idstr, userid: opuserid, id: merchantid } = shop
  const about: About = [title, '', service.ostype, service.price, '按店铺里的样图来就好']
  return job(about, {
    idstr,
    opuserid,
    merchantid,
    original: 1,
    isoverpay: 1,
    userid,
    serviceid: service.id,
    sdesc: service.desc,
    ads: service.thumbs[0]!,
    expire: 0,
    ...known,
  })
}

const done = (grade: number) => ({ isconfirm: 1, reported: 1, grade })

const sales: [seller: string, service: string, buyer: string, days: number, grade: number][] = [
  ['小满', '应援海报设计', '北北', 26, 5],
  ['林夏应援站', '应援视频剪辑', '阿柚', 31, 5],
  ['林夏应援站', '生日海报设计', '青提', 22, 4],
  ['阿柚', '应援口号', '阿海', 18, 5],
  ['阿柚', '万字生日长信', '拾光', 37, 5],
  ['北北', '路透图精修', '林夏的小行星', 15, 4],
  ['北北', '拼图排版', '小林同学', 12, 5],
  ['拾光', '胶片感修图', '周屿的岛', 44, 3],
  ['周屿的岛', '应援手账内页', '青提', 28, 5],
  ['青提', 'Q版头像', '阿柚', 19, 5],
  ['阿海', '混剪踩点', '北北', 23, 4],
]

/** Contents of the sample orders for tasks. */
const FILM = '三分钟以内，从出道夜剪到今天。'
const films: [title: string, emoji: string][] = [
  ['生日视频剪辑', 'clapper-board'],
  ['出道日回顾片', 'film-projector'],
  ['手幅开箱短片', 'cinema'],
  ['见面会花絮', 'video-camera'],
  ['演唱会混剪', 'film-frames'],
  ['应援现场纪录片', 'television'],
  ['巡演倒计时短片', 'fireworks'],
  ['新歌翻唱合集', 'microphone'],
]

/** Creates the jobs of the sample orders. Most are done, the others are disputed or refunded. */
function ordered(shops: Shop[]): Job[] {
  const planets = shops.find(({ idstr }) => idstr === 'poster-31c')!
  const orders = findOrders((order) => isSkillOrder(order) && order.status !== CLOSED)
  let film = 0
  return orders.map((order) => {
    const { userid, optype, title, amount, status } = order
    const hours = (seconds() - order.stime) / HOUR
    const made =
      optype === KIND.SERVICE
        ? sale(planets, title, userid, { hours })
        : job([...films[film++ % films.length]!, CUT, amount, FILM], {
            hours,
            userid,
            opuserid: planets.userid,
            isoverpay: 1,
            days: 14 - hours / 24,
          })
    const { id: refid, idstr, title: name, ads } = made
    const items = order.items.map((line) => ({ ...line, name, idstr, ads }))
    changeOrder(order, { refid, title: name, items })
    if (status === PAID) return Object.assign(made, done(5))
    if (status === REFUNDED) agree(dispute(order, made, hours - 24))
    // The work for 小满 is done and waits for her confirmation.
    else if (userid === idOf('小满')) {
      changeOrder(order, { status: PAID })
      made.reported = ago(20)
    } else dispute(order, made, 9)
    return made
  })
}

export function sampleJobs(shops: Shop[]): Job[] {
  const shopOf = (nickname: string) => shops.find(({ userid }) => userid === idOf(nickname))!
  // Must run first, because the other sample jobs add orders of their own.
  const known = ordered(shops)
  return [
    ...ownTasks(shops),
    ...board.map(([owner, hours, days, about]) =>
      pay(job(about, { hours, days, userid: idOf(owner) })),
    ),
    ...past.map(([owner, executor, hours, about]) =>
      pay(
        job(about, {
          hours,
          days: -2,
          userid: idOf(owner),
          ...(executor && { opuserid: idOf(executor), isoverpay: 1, ...done(5) }),
        }),
      ),
    ),
    pay(sale(shopOf('小满'), '应援海报设计', idOf('阿柚'), { hours: 28 })),
    ...sales.map(([seller, service, buyer, days, grade]) =>
      pay(sale(shopOf(seller), service, idOf(buyer), { hours: days * 24, ...done(grade) })),
    ),
    ...known,
  ]
}
