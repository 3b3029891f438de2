import { WEIBO_PAGE } from '@/libs/config'
import { given, type Rule } from '@/libs/validator'
import { withDefaults } from '@/libs/withDefaults'
import { unknownStar, type Star, type StarProposal } from './starSrv'

/** Converts the profile of a star to form values. Missing values are those of an empty profile. */
export function formOf(profile: Partial<Star>): StarProposal {
  const { status: _, weiboid, ...star } = withDefaults(profile, unknownStar())
  const hisdebut = star.hisdebut === '0000-00-00' ? '' : star.hisdebut
  return { ...star, hisdebut, weibo: weiboid && WEIBO_PAGE + weiboid }
}

export const newStar = () => formOf(unknownStar())

const day = (name: 'birthday' | 'hisdebut', error: string) => ({
  name,
  checks: [{ checkType: 'date', error } as const],
})

export const starRules: Rule<keyof StarProposal>[] = [
  { name: 'gender', checks: [{ checkType: 'notsame', checkRule: -1, error: '请选择性别' }] },
  given('star', '请输入明星名称'),
  given('cover', '请上传明星封面图'),
  given('avatar', '请上传明星头像'),
  day('birthday', '请填写明星生日'),
  given('alname', '请填写粉丝昵称'),
  day('hisdebut', '请填写明星出道日'),
  given('occupation', '请填写明星职业'),
  given('description', '请填写明星简介'),
]
