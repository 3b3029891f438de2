import { ONLINE } from '@/areas/funding/projectRecord'
import { addMoney, timesMoney } from '@/libs/core/money'
import { art } from '../../core/db'
import type { Join, StoredProject } from './projects'
import { at, cover, crowd, newGoods, newProject } from './samples'

/** Sample projects that have ended. Most of their money has been withdrawn, except for the last one. */

/** Returns a sold-out project with one kind of goods. `left` is the amount (yuan) that can still be withdrawn. */
function soldOut(fields: Partial<StoredProject>, left: number) {
  const project = newProject({ status: ONLINE, ...fields })
  const [{ price, quantity }] = project.goods as [StoredProject['goods'][number]]
  project.deposit = addMoney(timesMoney(price, quantity), -left)
  return { project, joins: crowd(project, quantity) }
}

export const sampleEnded = (): { project: StoredProject; joins: Join[] }[] => [
  soldOut(
    {
      title: '二号线地铁拉手 · 一周年',
      ads: cover('metro'),
      desc: '一整列车厢的拉手，陪她走过第一年。',
      start: at(-95),
      expire: at(-70),
      goods: [
        newGoods({
          name: '一只拉手',
          icon: art('metro'),
          memo: '印上你的名字',
          price: 30,
          quantity: 60,
        }),
      ],
    },
    85,
  ),
  soldOut(
    {
      title: '见面会手灯 · 免费派发',
      ads: cover('flashlight'),
      desc: '现场每个座位上一支，灯海是给她的惊喜。',
      start: at(-50),
      expire: at(-33),
      goods: [
        newGoods({
          name: '一支手灯',
          icon: art('flashlight'),
          memo: '送给现场的人',
          price: 25,
          quantity: 80,
        }),
      ],
    },
    84.99,
  ),
  soldOut(
    {
      title: '生日影厅包场 · 三座城市',
      ads: cover('clapper-board'),
      desc: '三座城市，三间影厅，一起看完她的第一部电影。',
      start: at(-40),
      expire: at(-5),
      goods: [
        newGoods({
          name: '一个座位',
          icon: art('clapper-board'),
          memo: '附赠票根',
          price: 60,
          quantity: 100,
        }),
      ],
    },
    6000,
  ),
]
