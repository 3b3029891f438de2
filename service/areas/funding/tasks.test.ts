import { expect, test } from 'vitest'
import type { TaskRank } from '@/areas/funding/projectRecord'
import { FAILED, PASSED, type TaskClaim } from '@/areas/station/claimRecord'
import { db } from '../../core/db'
import {
  call,
  DESIGNER,
  FAN,
  FINANCE,
  form,
  FRIEND,
  HEAD,
  launch,
  OTHER_HEAD,
  PLANNER,
} from '../../testing'
import { unreadNotices } from '../user/notices'
import { walletOf } from '../user/wallet'
import '../station/members'
import './handlers'
import './tasks'

const task = { ostype: 5, coinprice: '2', joinlimit: '1', isimage: 1, isvideo: 1, goods: [] }
const [PICTURE, VIDEO] = ['/upfile/detailtask/a.png', '/upfile/detailtask/a.mp4']
const proofs = { thumbs: [PICTURE], video: [VIDEO] }

const claim = (who: number, yyaid: number, more: object = {}) => {
  for (const path of [PICTURE, VIDEO]) db.files.set(path, { type: '', bytes: new Uint8Array() })
  return call(who, '/dtask/join', { yyaid, nsize: 3, ...proofs, ...more })
}

const claimsSeenBy = (who: number, id: number) =>
  call<{ list: TaskClaim[] }>(who, '/dtask/dolist', { id, status: -1 }).list

/** Approves or refuses the newest claim. */
const judge = (yyaid: number, status: number, remark = '', who = HEAD) =>
  call(who, '/dtask/check', { yyaid, taskid: claimsSeenBy(HEAD, yyaid)[0]!.id, status, remark })

test('approving a claim moves coins from the user who launched the task to the fan, once', async () => {
  const id = await launch(task)
  claim(FAN, id)
  const people = [HEAD, PLANNER, FAN]
  const before = people.map((who) => walletOf(who).last_coin)
  const moved = () => people.map((who, index) => walletOf(who).last_coin - before[index]!)
  expect(moved()).toEqual([0, 0, 0])
  expect(() => judge(id, PASSED, '', OTHER_HEAD)).toThrow('活动不存在')
  expect(() => judge(id, PASSED, '', FAN)).toThrow('您还没有应援站')
  expect(() => judge(id, PASSED, '', FINANCE)).toThrow('您暂无权限')
  judge(id, PASSED, '', PLANNER)
  expect(() => judge(id, PASSED)).toThrow('该任务已审核')
  expect(() => judge(id, FAILED, '重复')).toThrow('该任务已审核')
  expect(moved()).toEqual([-6, 0, 6])
  const { list } = call<{ list: TaskRank[] }>(FAN, '/dtask/rank', { id })
  expect(list).toMatchObject([{ user: { userid: FAN }, ttlcoins: 6 }])
})

test('a claim stays pending if the approving user has too few coins', async () => {
  const id = await launch({ ...task, coinprice: '9999' })
  claim(FAN, id)
  const before = walletOf(FAN).last_coin
  expect(() => judge(id, PASSED)).toThrow('Kiv币不足')
  expect(walletOf(FAN).last_coin).toBe(before)
  expect(() => judge(id, FAILED)).toThrow('请填写拒绝理由')
  judge(id, FAILED, '截图看不清')
  expect(claimsSeenBy(FAN, id)).toMatchObject([{ status: FAILED, remark: '截图看不清' }])
  // A refused participant no longer counts towards the limit.
  claim(FRIEND, id)
})

test('the coins come from the head after the administrator who launched the task has left', async () => {
  const id = await launch(task, PLANNER)
  claim(FAN, id)
  const before = walletOf(PLANNER).last_coin
  judge(id, PASSED)
  expect(walletOf(PLANNER).last_coin).toBe(before - 6)
  call(HEAD, '/teamer/deluser', { userid: PLANNER })
  claim(FAN, id)
  const coins = walletOf(HEAD).last_coin
  judge(id, PASSED)
  expect(walletOf(HEAD).last_coin).toBe(coins - 6)
})

test('only the first pending claim causes a notice', async () => {
  const id = await launch({ ...task, joinlimit: '2' })
  const unread = () => [HEAD, PLANNER, FINANCE].map(unreadNotices)
  const before = unread()
  const told = () => unread().map((count, index) => count - before[index]!)
  claim(FAN, id)
  expect(told()).toEqual([1, 1, 0])
  judge(id, PASSED)
  claim(FAN, id)
  claim(FRIEND, id)
  expect(told()).toEqual([2, 2, 0])
})

test('proofs are for their author, and for members with a right about projects', async () => {
  const id = await launch({ ...task, joinlimit: '2' })
  claim(FAN, id)
  claim(FRIEND, id)
  const seen = (who: number) => claimsSeenBy(who, id).map(({ userid }) => userid)
  expect(seen(PLANNER)).toEqual([FRIEND, FAN])
  expect(seen(FRIEND)).toEqual([FRIEND])
  for (const other of [OTHER_HEAD, DESIGNER]) expect(seen(other)).toEqual([])
})

test.each<[string, object, string]>([
  ['with a count of 0', { nsize: 0 }, '完成次数应在1-99之间'],
  ['without a video', { video: [] }, '请选择视频'],
  ['with a picture that was not uploaded', { thumbs: ['/upfile/x.png'] }, '请选择图片'],
])('a claim %s is refused', async (_, more, says) => {
  const id = await launch(task)
  expect(() => claim(FAN, id, more)).toThrow(says)
})

test('new participants above the limit are refused, current ones may submit again', async () => {
  const id = await launch(task)
  claim(FAN, id)
  claim(FAN, id)
  expect(() => claim(FRIEND, id)).toThrow('参与人数已达上限')
})

test.each([
  [{ coinprice: '-2' }, '任务Kiv币应为整数'],
  [{ coinprice: '0' }, '任务Kiv币应大于0'],
  [{ joinlimit: '1.5' }, '人数上限应为整数'],
])('a task with %o is refused', (fields, says) => {
  expect(() => call(HEAD, '/apply', { ...form, ...task, ...fields })).toThrow(says)
})
