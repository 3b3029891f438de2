import { dateStr, minuteInChina } from '@/libs/core'
import { given, type Rule } from '@/libs/validator'
import type { Entry, LedgerProject, SavedEntry } from './billSrv'

/** Form of an entry. The type decides the sign of the amount. */
export interface EntryForm extends Omit<SavedEntry, 'amount'> {
  /** Index in `TYPES`; -1 if none is selected. */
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
  remark: entry.remark ?? '',
  thumbs: [...thumbs],
})

/** Converts the form to the entry that is sent. Ignores a typed sign, because the type decides it. */
export function toSaved({ type, amount, addtime, ...form }: EntryForm): SavedEntry {
  const size = Math.abs(Number(amount))
  return {
    ...form,
    amount: type === EXPENSE ? -size : size,
    addtime: `${minuteInChina(addtime)}:00`,
  }
}

/** Minimum amount in yuan. */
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
