import { dateStr, minuteInChina } from '@/libs/core'
import { given, type Rule } from '@/libs/validator'
import type { Entry, LedgerProject, SavedEntry } from './billSrv'

/** An entry while it is typed: its type makes the sign. */
export interface EntryForm extends Omit<SavedEntry, 'amount'> {
  /** Position in `TYPES`, -1 for none. */
  type: number
  amount: string
}

export const TYPES = ['收入', '支出'] as const
const INCOME = 0
const EXPENSE = 1

export const blankEntry = (nick: string): EntryForm => ({
  prjbillid: 0,
  projectid: 0,
  type: -1,
  amount: '',
  addtime: dateStr(null, 'Y-m-d h:i'),
  nick,
  remark: '',
  thumbs: [],
})

export const toForm = ({ id, amount, addtime, thumbs, ...entry }: Entry): EntryForm => ({
  prjbillid: id,
  edits: entry.edits,
  projectid: entry.projectid,
  type: amount > 0 ? INCOME : EXPENSE,
  amount: String(Math.abs(amount)),
  addtime: dateStr(addtime, 'Y-m-d h:i'),
  nick: entry.nick,
  remark: entry.remark,
  thumbs: [...thumbs],
})

/** What was typed, as it is saved. A sign in it says nothing. */
export function toSaved({ type, amount, addtime, ...form }: EntryForm): SavedEntry {
  const size = Math.abs(Number(amount))
  return {
    ...form,
    amount: type === EXPENSE ? -size : size,
    addtime: `${minuteInChina(addtime)}:00`,
  }
}

/** The least amount, in yuan. */
const LEAST = 0.01

export const entryRules = (
  projects: readonly LedgerProject[],
): Rule<'projectid' | 'type' | 'nick' | 'size'>[] => [
  {
    name: 'projectid',
    checks: [{ checkType: 'in', checkRule: projects.map(({ id }) => id), error: '请选择项目' }],
  },
  {
    name: 'type',
    checks: [{ checkType: 'in', checkRule: [INCOME, EXPENSE], error: '请选择收支类型' }],
  },
  given('nick', '请填写提交人'),
  {
    name: 'size',
    checks: [
      { checkType: 'between', checkRule: `${LEAST},Infinity`, error: '输入的金额必须大于0' },
    ],
  },
]
