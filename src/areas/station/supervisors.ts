import type { StationMember } from './teamerSrv'

/** Texts about the verification state of finance supervisors. */

type Face = Pick<StationMember, 'isverify' | 'status'>

export function faceCheck({ isverify, status }: Partial<Face>): '未进行' | '待审核' | '已通过' {
  if (!isverify) return '未进行'
  return status ? '已通过' : '待审核'
}

type Credit = Pick<StationMember, 'zmscore' | 'iszmchk' | 'zmattchs'>

/** Whether the credit score is confirmed. Until then, the supervisor can upload a proof. */
export const hasCredit = ({ zmscore, iszmchk }: Pick<Credit, 'zmscore' | 'iszmchk'>) =>
  zmscore > 0 && iszmchk === 1

/** Whether the supervisor has uploaded a proof. `zmattchs` may be its path, which is NaN as a number. */
export const hasProof = ({ zmattchs }: Pick<Credit, 'zmattchs'>) => Number(zmattchs ?? 0) !== 0

/** Only the supervisor and the head of the station may see the score itself. */
export function creditText(member: Credit, mayKnow: boolean): string {
  if (hasCredit(member)) return mayKnow ? String(member.zmscore) : '***'
  if (member.zmscore) return '重新认证'
  return !member.iszmchk && hasProof(member) ? '待审核' : '未认证'
}
