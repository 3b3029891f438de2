import { expect, test } from 'vitest'
import type { StationProject } from './consoleRecord'
import { stationLines } from './stationProject'

/** A missing number, as the service sends it. */
const none = null as unknown as number

const sale = {
  status: 1,
  ostype: 1,
  desc: '一起点亮',
  joinstat: 8,
  value: 12,
  donation: 6000,
  deposit: 0.1,
  start: 1764547200,
  expire: 1767139200,
  isexpire: 0,
  reserve: 0,
  coins: 300,
} as StationProject

test.each<[string, Partial<StationProject>, string[]]>([
  ['runs', {}, ['已卖12件/获得¥6,000', '2025-12-01 ~ 2025-12-31']],
  ['has ended', { isexpire: 1 }, ['累计销售：12件', '待提现：¥5,999.90/¥6,000']],
  ['has tasks', { ostype: 5, isexpire: 1 }, ['参与者：8名/300Kiv币', '2025-12-01 ~ 2025-12-31']],
  [
    'has no participants',
    { ostype: 5, joinstat: none },
    ['参与者：0名/300Kiv币', '2025-12-01 ~ 2025-12-31'],
  ],
  ['competes for a splash day', { reserve: 20200520 }, ['支持者：8名', '开屏日期：2020-05-20']],
  ['waits for its review', { status: 0 }, ['一起点亮', '状态：审核中']],
  ['was refused', { status: 2, isexpire: 1 }, ['一起点亮', '状态：拒绝通过']],
])('a project that %s shows the right lines', (_, fields, lines) => {
  expect(stationLines({ ...sale, ...fields })).toEqual(lines)
})
