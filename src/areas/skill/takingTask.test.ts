import { expect, test } from 'vitest'
import { acceptObstacle, talkObstacle, taskStep } from './takingTask'

const [OWNER, FAN] = [1, 2]
const task = { userid: OWNER, opuserid: 0, isaccept: 0, ostype: 3 }
const shop = { status: 1 as const, ostypes: [1, 3] }

test.each<[viewer: number | undefined, fields: object, step?: string, own?: typeof shop]>([
  [OWNER, {}, 'choose'],
  [OWNER, { opuserid: 9 }, 'contact'],
  [FAN, {}, 'accept'],
  [undefined, {}, 'accept'],
  [FAN, { opuserid: 9, isaccept: 1 }, 'taken', shop],
  [FAN, { isaccept: 1 }, 'accepted', shop],
  [FAN, { isaccept: 1 }, undefined],
])('the next step of user %s for a task with %o is %s', (viewer, fields, step, own) => {
  expect(taskStep({ ...task, ...fields }, viewer, own)).toBe(step)
})

test.each([
  ['no shop', undefined, '您当前未添加技能服务', '您还不是服务商'],
  ['a shop in review', { ...shop, status: 0 as const }, '未上架', '您还不是服务商'],
  ['other services', { ...shop, ostypes: [1] }, '无法接受该任务', '无法与任务方联系'],
])('a user with %s can neither accept the task nor chat about it', (_, own, accept, talk) => {
  expect(acceptObstacle(task, own)).toContain(accept)
  expect(talkObstacle(task, own)).toContain(talk)
  expect([acceptObstacle(task, shop), talkObstacle(task, shop)]).toEqual([undefined, undefined])
})
