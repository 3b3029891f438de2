import { BATTLE, ONLINE, UNLIMITED } from '@/areas/funding/projectRecord'
import { art, nextId } from '../../core/db'
import type { Join, StoredProject } from './projects'
import { at, cover, crowd, newGoods, newProject } from './samples'

/** A running sample battle: both stations of 林夏 raise money for her concert. */

const [FIRST_STATION, SECOND_STATION] = [801, 802]

const gift = (name: string, emoji: string, price: number) =>
  newGoods({
    name,
    icon: art(emoji),
    memo: '名字写进现场的感谢墙',
    price,
    quantity: UNLIMITED,
    issurpass: 1,
  })

const rival = (fields: Partial<StoredProject>, supports: number) => {
  const project = newProject({
    ostype: BATTLE,
    status: ONLINE,
    start: at(-1.5),
    expire: at(5),
    pkgroup: '260520linxia',
    pkplace: nextId('battlePlace'),
    ...fields,
  })
  return { project, joins: crowd(project, supports) }
}

export const sampleBattle = (): { project: StoredProject; joins: Join[] }[] => [
  rival(
    {
      sid: FIRST_STATION,
      title: '上海站花墙 · 两站对决',
      ads: cover('bouquet'),
      desc: '哪一站的花墙更大，由你决定。',
      goods: [gift('一束向日葵', 'sunflower', 39), gift('一面花墙', 'bouquet', 199)],
    },
    61,
  ),
  rival(
    {
      sid: SECOND_STATION,
      title: '上海站星空灯海 · 两站对决',
      ads: cover('milky-way'),
      desc: '小行星们，把体育馆变成银河。',
      goods: [gift('一颗星', 'star', 29), gift('一条银河', 'milky-way', 169)],
    },
    47,
  ),
]
