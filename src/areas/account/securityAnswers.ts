import { showToast } from '@/libs/core'
import type { Answers } from './accountService'

/** One of the three questions that somebody answers, by its key; empty until it is chosen. */
export interface AnsweredQuestion {
  key: string
  answer: string
}

export const noAnswers = (): AnsweredQuestion[] => [0, 1, 2].map(() => ({ key: '', answer: '' }))

/** The answers by their question; nothing while one is missing, which the person reads. */
export function checkAnswers(slots: AnsweredQuestion[]): Answers | undefined {
  for (const [index, slot] of slots.entries()) {
    slot.answer = slot.answer.trim()
    const missing = slot.key ? slot.answer.length < 2 && '请输入问题答案' : '请选择密保问题'
    if (missing) return void showToast(`${missing}${index + 1}`)
  }
  return Object.fromEntries(slots.map(({ key, answer }) => [key, answer]))
}
