import { expect, test } from 'vitest'
import { jobActions, jobStamp, type JobList } from './jobRules'
import type { SkillOrder } from './skillRecord'

const [OWNER, EXECUTOR, NOW] = [1, 2, 1000]

/** A listed task with a paid deposit and without an executor. */
const open = {
  userid: OWNER,
  opuserid: 0,
  original: 0,
  status: 1,
  ischeck: 1,
  price: 100,
  amount: 100,
  isfinish: 0,
  isconfirm: 0,
  isgrade: 0,
  isoverpay: 0,
  refundstatus: 0,
  eventid: 0,
  expire: NOW + 1,
} as SkillOrder
const hired: Partial<SkillOrder> = { opuserid: EXECUTOR, isoverpay: 1 }
const disputed = { eventid: 7, refundstatus: 1 }
const refunded = { eventid: 7, refundstatus: 3 }

type Case = [state: string, job: Partial<SkillOrder>, all: string, tasks?: string]

test.each<Case>([
  ['without its deposit', { status: 0, amount: 0 }, 'edit deposit'],
  ['with a part of its deposit', { status: 0, amount: 60 }, 'edit deposit refund'],
  ['with more paid than its reduced deposit', { status: 0, amount: 120 }, 'edit refund'],
  ['open', {}, 'edit takeDown refund choose'],
  ['open, with a refund request', disputed, 'progress', 'edit takeDown progress'],
  ['taken down', { status: 2 }, 'edit refund'],
  ['taken down and refunded', { status: 2, ...refunded }, '', 'edit'],
  ['with an executor', { opuserid: EXECUTOR }, 'refund topUp chat confirm'],
  ['with an executor and a settled price', hired, 'refund chat confirm'],
  ['a purchased service', { opuserid: EXECUTOR, original: 1 }, 'refund chat confirm'],
  ['under dispute', { opuserid: EXECUTOR, ...disputed }, 'progress chat'],
  ['after a refused refund', { ...hired, eventid: 7 }, 'progress chat confirm'],
  ['confirmed', { ...hired, isconfirm: 1 }, 'chat grade'],
  ['graded', { ...hired, isconfirm: 1, isgrade: 1 }, 'chat'],
  ['refunded', { opuserid: EXECUTOR, ...refunded, amount: 0 }, 'chat'],
  ['in a state that the app does not know', { status: 5 as 2 }, ''],
])('what the owner of a task can do: %s', (_, state, all, tasks = all) => {
  const job = { ...open, ...state }
  expect(jobActions(job, 'all', OWNER).join(' ')).toBe(all)
  expect(jobActions(job, 'tasks', OWNER).join(' ')).toBe(tasks)
})

test.each<[state: string, job: Partial<SkillOrder>, actions: string]>([
  ['in progress', hired, 'chat report'],
  ['reported as done', { ...hired, isfinish: 1 }, 'chat'],
  ['under dispute', { ...hired, ...disputed }, 'chat progress'],
  ['refunded', { ...hired, ...refunded }, 'chat'],
])('what the executor can do: %s', (_, state, actions) => {
  const job = { ...open, ...state }
  expect(jobActions(job, 'all', EXECUTOR).join(' ')).toBe(actions)
  expect(jobActions(job, 'services', EXECUTOR).join(' ')).toBe(actions)
})

const past = { expire: NOW - 1 }

test.each<[state: string, job: Partial<SkillOrder>, all?: string, tasks?: string]>([
  ['done', { ...hired, isconfirm: 1 }, 'success'],
  ['under dispute', { ...hired, ...disputed }, 'refund1'],
  ['refunded', { ...past, ...refunded }, 'refund2'],
  ['taken down and refunded', { status: 2, ...refunded }, 'refund2', undefined],
  ['expired', past, 'past'],
  ['in progress after its deadline', { ...past, ...hired }, undefined],
  ['without its deposit', { status: 0, ischeck: 0 }, 'ischeck0'],
  ['taken down by staff', { status: 2, ischeck: 2 }, undefined, 'ischeck2'],
  ['open', {}, undefined],
  ['in an unknown review state', { ischeck: 4 }, undefined],
])('the stamp of a task: %s', (_, state, ...stamps) => {
  const job = { ...open, ...state }
  const [all, tasks] = stamps.length === 2 ? stamps : [stamps[0], stamps[0]]
  const stampIn = (list: JobList) => jobStamp(job, list, NOW)
  expect([stampIn('all'), stampIn('tasks'), stampIn('services')]).toEqual([all, tasks, undefined])
})
