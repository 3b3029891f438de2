import { AUCTION, ONLINE } from '@/areas/funding/projectRecord'
import { art } from '../../core/db'
import type { Join, StoredProject } from './projects'
import { at, cover, fanJoin, newGoods, newProject } from './samples'

/** Sample auctions: one is running, the other has ended. */

interface Sample {
  project: StoredProject
  joins: Join[]
}

/** Returns an auction with bids in increments. The first bid of each fan includes the starting price. */
function auction(project: StoredProject, bids: [fan: number, steps: number][]): Sample {
  const [{ id, price }] = project.goods as [StoredProject['goods'][number]]
  const joins = bids.map(([fan, steps], index) => {
    const isFirst = bids.findIndex(([other]) => other === fan) === index
    return fanJoin(project, fan, {
      money: steps * price + (isFirst ? project.amount : 0),
      stime: project.start + (index + 1) * 5400,
      nums: { [id]: steps },
    })
  })
  return { project, joins }
}

export const sampleAuctions = (): Sample[] => [
  auction(
    newProject({
      ostype: AUCTION,
      status: ONLINE,
      title: '林夏亲签拍立得 · 公益竞拍',
      ads: cover('camera-with-flash'),
      desc: '巡演后台拍下的三张拍立得，每张都有林夏的亲笔签名。\n所得全部用于五月的生日应援。',
      attachs: { thumbs: [art('framed-picture', '750x500')] },
      start: at(-3),
      expire: at(4),
      amount: 50,
      bmtype: 0,
      isrefunds: 1,
      isaddress: 1,
      goods: [
        newGoods({
          name: '亲签拍立得一张',
          icon: art('camera-with-flash'),
          memo: '附站子手写编号卡',
          price: 5,
          quantity: 3,
        }),
      ],
    }),
    [
      [0, 2],
      [4, 4],
      [2, 6],
      [8, 9],
      [0, 8],
      [6, 10],
      [2, 7],
    ],
  ),
  auction(
    newProject({
      ostype: AUCTION,
      status: ONLINE,
      title: '舞台同款耳返 · 竞拍',
      ads: cover('studio-microphone'),
      desc: '去年冬巡使用过的定制耳返外壳，已消毒封存。',
      start: at(-20),
      expire: at(-13),
      amount: 200,
      bmtype: 1,
      goods: [
        newGoods({
          name: '定制耳返外壳',
          icon: art('headphone'),
          memo: '带收纳盒',
          price: 20,
          quantity: 1,
        }),
      ],
    }),
    [
      [1, 0],
      [5, 3],
      [1, 5],
      [9, 8],
    ],
  ),
]
