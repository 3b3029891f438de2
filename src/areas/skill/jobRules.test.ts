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
  ['with a part of it', { status: 0, amount: 60 }, 'edit deposit refund'],
  ['with more than it costs by now', { status: 0, amount: 120 }, 'edit refund'],
  ['open', {}, 'edit takeDown refund choose'],
  ['open, and asked back', disputed, 'progress', 'edit takeDown progress'],
  ['taken down', { status: 2 }, 'edit refund'],
  ['taken down and paid back', { status: 2, ...refunded }, '', 'edit'],
  ['with somebody hired', { opuserid: EXECUTOR }, 'refund topUp chat confirm'],
  ['with all paid', hired, 'refund chat confirm'],
  ['a service that was bought', { opuserid: EXECUTOR, original: 1 }, 'refund chat confirm'],
  ['under dispute', { opuserid: EXECUTOR, ...disputed }, 'progress chat'],
  ['after a ruling for its executor', { ...hired, eventid: 7 }, 'progress chat confirm'],
  ['confirmed', { ...hired, isconfirm: 1 }, 'chat grade'],
  ['graded', { ...hired, isconfirm: 1, isgrade: 1 }, 'chat'],
  ['paid back', { opuserid: EXECUTOR, ...refunded, amount: 0 }, 'chat'],
])('what the owner of a task can do: %s', (_, state, all, tasks = all) => {
  const job = { ...open, ...state }
  expect(jobActions(job, 'all', OWNER).join(' ')).toBe(all)
  expect(jobActions(job, 'tasks', OWNER).join(' ')).toBe(tasks)
})

test.each<[state: string, job: Partial<SkillOrder>, actions: string]>([
  ['at work', hired, 'chat report'],
  ['reported', { ...hired, isfinish: 1 }, 'chat'],
  ['under dispute', { ...hired, ...disputed }, 'chat progress'],
  ['paid back', { ...hired, ...refunded }, 'chat'],
])('what the executor can do: %s', (_, state, actions) => {
  const job = { ...open, ...state }
  expect(jobActions(job, 'all', EXECUTOR).join(' ')).toBe(actions)
  expect(jobActions(job, 'services', EXECUTOR).join(' ')).toBe(actions)
})

const past = { expire: NOW - 1 }

test.each<[state: string, job: Partial<SkillOrder>, all?: string, tasks?: string]>([
  ['done', { ...hired, isconfirm: 1 }, 'success'],
  ['under dispute', { ...hired, ...disputed }, 'refund1'],
  ['paid back', { ...past, ...refunded }, 'refund2'],
  ['taken down and paid back', { status: 2, ...refunded }, 'refund2', undefined],
  ['over', past, 'past'],
  ['at work after its end', { ...past, ...hired }, undefined],
  ['without its deposit', { status: 0, ischeck: 0 }, 'ischeck0'],
  ['taken down by staff', { status: 2, ischeck: 2 }, undefined, 'ischeck2'],
  ['open', {}, undefined],
])('the stamp of a task: %s', (_, state, ...stamps) => {
  const job = { ...open, ...state }
  const [all, tasks] = stamps.length === 2 ? stamps : [stamps[0], stamps[0]]
  const stampIn = (list: JobList) => jobStamp(job, list, NOW)
  expect([stampIn('all'), stampIn('tasks'), stampIn('services')]).toEqual([all, tasks, undefined])
})
