import { expect, test } from 'vitest'
import { showsChange, sidesOf, type CaseLine } from './caseSides'
import type { CaseKind, ReviewCase } from './reviewCase'

const names = { constellation: ['未知', '摩羯', '水瓶'], ostype: ['', '内地', '港台'] }
const suggestion = (reftype: number, odatas: object, datas: object) =>
  ({
    id: 1,
    starid: 1,
    title: '修改',
    tab: '',
    stime: '今天',
    status: 0,
    reftype: reftype as CaseKind,
    odatas,
    datas,
  }) as ReviewCase

/** Renders lines as text. An asterisk marks a change. */
const read = (lines?: CaseLine[]) =>
  lines?.map(({ label = '', text, isNew }) => `${label}${text}${isNew ? '*' : ''}`)

const profile = { star: '林夏', gender: 2, constellation: 0, alname: '夏天', ostype: 1 }
const event = { symd: '20260501', name: '演唱会', address: '', desc: '首场' }

test.each([
  [
    'only the changed fields of a profile; a number sent as text is no change',
    suggestion(1, profile, { ...profile, ostype: '1', gender: 1, constellation: 2 }),
    ['名称：林夏', '性别：女', '星座：“空”'],
    ['名称：林夏', '性别：男*', '星座：水瓶*'],
  ],
  [
    'an event with its changes marked',
    suggestion(2, event, { ...event, isfirst: 1, address: '上海' }),
    ['日期：2026-05-01', '事件：演唱会', '地点：“无”', '描述：首场'],
    ['日期：2026-05-01', '事件：第一次演唱会*', '地点：上海*', '描述：首场'],
  ],
  [
    'an event without the field that was empty and stays empty',
    suggestion(2, { ...event, isfirst: 0 }, { ...event, desc: '' }),
    ['日期：2026-05-01', '事件：演唱会', '地点：“无”', '描述：首场'],
    ['日期：2026-05-01', '事件：演唱会', '描述：“无”*'],
  ],
  [
    'a picture that moves to another event on the same day',
    suggestion(3, {}, { optype: 2, otopic: event, atopic: { name: '签售', desc: '首场' } }),
    ['日期：2026-05-01', '事件：演唱会', '地点：“无”', '描述：首场'],
    ['日期：2026-05-01', '事件：签售*', '地点：“无”', '描述：首场'],
  ],
  [
    'a picture without its present event',
    suggestion(3, {}, { optype: 1, remark: '放错了' }),
    ['日期：', '事件：“无”', '地点：“无”', '描述：“无”'],
    ['理由：放错了*'],
  ],
  [
    'a picture and the reason to remove it',
    suggestion(5, { original: 1, marks: '灯箱' }, { remark: '不是本人' }),
    ['今天', '原创作者发布', '描述：灯箱'],
    ['理由：不是本人*'],
  ],
])('a case shows %s', (_, item, now, wanted) => {
  const sides = sidesOf(item, names)
  expect(read(sides?.now.lines)).toEqual(now)
  expect(read(sides?.wanted.lines)).toEqual(wanted)
})

test('reviewers of a profile see no changes of its links', () => {
  expect(showsChange(suggestion(1, profile, { ...profile, superlink: 'https://x' }))).toBe(false)
  expect(showsChange(suggestion(1, profile, { ...profile, alname: '小夏天' }))).toBe(true)
})
