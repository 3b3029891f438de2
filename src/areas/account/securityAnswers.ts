import { showToast } from '@/libs/core'
import type { Answers } from './accountService'

/** One of the three security questions with its answer. `key` is empty until a question is selected. */
export interface AnsweredQuestion {
  key: string
  answer: string
}

export const noAnswers = (): AnsweredQuestion[] => [0, 1, 2].map(() => ({ key: '', answer: '' }))

/** Returns the answers by question key. If one is missing, shows a toast and returns nothing. */
export function checkAnswers(slots: AnsweredQuestion[]): Answers | undefined {
  for (const [index, slot] of slots.entries()) {
    slot.answer = slot.answer.trim()
    const missing = slot.key ? slot.answer.length < 2 && '请输入问题答案' : '请选择密保问题'
    if (missing) return void showToast(`${missing}${index + 1}`)
  }
  return Object.fromEntries(slots.map(({ key, answer }) => [key, answer]))
}
