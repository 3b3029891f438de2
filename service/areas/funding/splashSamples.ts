import { ONLINE, UNLIMITED } from '@/areas/funding/projectRecord'
import { closingTime } from '@/areas/funding/splashDay'
import { dateStr } from '@/libs/core/dates'
import type { Join, StoredProject } from './projects'
import { at, cover, crowd, newGoods, newProject } from './samples'

/** Sample projects for a day on the splash screen. The leader lacks two supporters to win. */

/** Returns the only item of such a project, which everybody can buy once. */
export const splashSupport = (icon: string) =>
  newGoods({
    name: '开屏应援',
    icon,
    memo: 'ZelvoAPP开屏应援',
    price: 0.2,
    maxbuy: 1,
    quantity: UNLIMITED,
  })

function contender(fields: Partial<StoredProject>, supporters: number) {
  const day = dateStr(at(9), 'Ymd')
  const project = newProject({
    status: ONLINE,
    start: at(-70),
    expire: Date.parse(`${closingTime(day).replace(' ', 'T')}:00+08:00`) / 1000,
    desc: '每个id仅限购一份\n💰单价0.2元',
    reserve: Number(day),
    ...fields,
  })
  // Each fan can support the project only once, so every name is unique.
  const joins = crowd(project, supporters).map((join, index) => ({
    ...join,
    nick: `${join.nick}${index + 1}`,
  }))
  return { project, joins }
}

export const sampleSplash = (): { project: StoredProject; joins: Join[] }[] => [
  contender(
    {
      title: '林夏生日开屏 · 让所有人看见',
      ads: cover('sun-with-face'),
      goods: [splashSupport(cover('sun-with-face'))],
    },
    2999,
  ),
  contender(
    {
      sid: 803,
      title: '周屿开屏 · 岛上的灯塔',
      ads: cover('desert-island'),
      goods: [splashSupport(cover('desert-island'))],
    },
    1846,
  ),
]
