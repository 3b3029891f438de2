import { idnoAge, timeStamp } from '@/libs/core'
import type { IdCard } from '@/state/userRecord'

/** Rules for changes of a real-name record, and for the ID cards that are accepted. */

export const PASSED = 1
const REDO = 2

/** Seconds after a successful verification in which the record can't change. */
const LOCK = 7200
const FULL_AGE = 18

type State = Pick<IdCard, 'status' | 'isverify'>

/** The face check was passed, and staff have not refused it since. */
export const isVerified = (card?: State | null) =>
  !!card && card.isverify === 1 && card.status !== REDO

/** Whether a face belongs to the record. The service sends the picture only to the verified person. */
export const hasFace = (card?: Pick<IdCard, 'isverify' | 'myself'> | null) =>
  !!card && (card.isverify === 1 || !!card.myself)

export const isLocked = (card: (State & Pick<IdCard, 'stime'>) | null, now = timeStamp()) =>
  !!card && isVerified(card) && now - card.stime < LOCK

/** Returns why an ID card is not accepted, if so. `known` is the ID number of the existing record. */
export function cardRefusal(idno: string, card?: State | null, known?: string): string | undefined {
  if (!/^\d{17}[\dXx]$/.test(idno)) return '身份证识别出现未知错误.'
  if (isVerified(card) && card?.status === PASSED && known === idno) {
    return '证件号与当前已认证的证件号一致，无需重新认证.'
  }
  return idnoAge(idno) < FULL_AGE ? '证件识别您未满18周岁,无法通过实名认证.' : undefined
}

/** Whether the face resembles the ID card enough for the record to be submitted. */
export const isAlike = (similarity?: string) => Number.parseFloat(similarity ?? '') >= 50
