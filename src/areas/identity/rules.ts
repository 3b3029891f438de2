import { idnoAge, timeStamp } from '@/libs/core'
import type { IdCard } from '@/state/userRecord'

/** When a real-name record can change, and which ID card may take its place. */

export const PASSED = 1
const REDO = 2

/** Seconds for which a fresh verification stays as it is. */
const LOCK = 7200
const FULL_AGE = 18

type State = Pick<IdCard, 'status' | 'isverify'>

/** The face has been checked, and nobody has refused it since. */
export const isVerified = (card?: State | null) =>
  !!card && Number(card.isverify) === 1 && Number(card.status) !== REDO

export const isFresh = (card: (State & Pick<IdCard, 'stime'>) | null, now = timeStamp()) =>
  !!card && isVerified(card) && now - Number(card.stime) < LOCK

/** Why an ID card is not taken. `known` is the number of the record that there is already. */
export function cardRefusal(idno: string, card?: State | null, known?: string): string | undefined {
  if (!/^\d{17}[\dXx]$/.test(idno)) return '身份证识别出现未知错误.'
  if (isVerified(card) && Number(card?.status) === PASSED && known === idno) {
    return '证件号与当前已认证的证件号一致，无需重新认证.'
  }
  return idnoAge(idno) < FULL_AGE ? '证件识别您未满18周岁,无法通过实名认证.' : undefined
}

/** Whether face and ID card are alike enough to be looked at. */
export const isAlike = (similarity?: string) => Number.parseFloat(similarity ?? '') >= 50
