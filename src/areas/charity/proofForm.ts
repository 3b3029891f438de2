import { given, type Rule } from '@/libs/validator'
import type { Proof, UnitProposal } from './donationRecord'

/** The form of a proof: what was given is told either by its name or by its sum. */

export const KINDS = ['物品', '金额（元）'] as const
export const GOODS = 0
export const MONEY = 1

export interface ProofForm extends Omit<Proof, 'addtime'> {
  /** Position in `KINDS`, -1 for none. */
  kind: number
  /** The name of the star. */
  star: string
}

export const blankProof = (): ProofForm => ({
  kind: -1,
  star: '',
  starid: 0,
  gyobject: 0,
  gyobjects: '',
  gyorg: '',
  gyorgs: '',
  gyproject: '',
  gyprojects: '',
  goods: '',
  amount: '',
  desc: '',
  thumbs: [],
})

/** The service knows best about everything else. */
export const proofRules = ({ kind }: ProofForm): Rule<'kind' | 'goods' | 'amount'>[] => [
  {
    name: 'kind',
    checks: [{ checkType: 'in', checkRule: [GOODS, MONEY], error: '请选择捐赠类型' }],
  },
  kind === GOODS ? given('goods', '请填写捐赠的物品') : given('amount', '请填写捐赠的金额'),
]

export const blankProposal = (): Omit<UnitProposal, 'gyobject'> => ({
  title: '',
  contact: '',
  icon: '',
  name: '',
  ads: '',
})
