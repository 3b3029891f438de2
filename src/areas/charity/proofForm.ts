import { given, type Rule } from '@/libs/validator'
import type { Proof, UnitProposal } from './donationRecord'

/** Form for the proof of a donation, which states either the donated goods or the amount. */

export const KINDS = ['物品', '金额（元）'] as const
export const GOODS = 0
export const MONEY = 1

export interface ProofForm extends Omit<Proof, 'addtime'> {
  /** Index in `KINDS`; -1 if none is selected. */
  kind: number
  /** Name of the star. */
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

/** The service checks all other fields. */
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
