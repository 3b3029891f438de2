import type { StationCatalogue } from '@/state/configSrv'
import { area } from '../../core/area'

/** Rights and roles that the head of a station can give to its administrators. */

/** Names by role number. The first is the default, the last is for the head. */
const ROLES = ['管理员', '财务', '策划', '美工', '负责人']
export const HEAD_ROLE = ROLES.length - 1

const groups: Record<string, [method: string, title: string, desc: string][]> = {
  经费: [
    ['F001', '查看项目', '查看粉丝站发起的经费活动'],
    ['F002', '查看财务', '查看筹集与提现的金额'],
    ['F003', '提现支付', '申请提现，用项目资金付款'],
    ['F004', '发起项目', '发起、编辑经费活动和福利物品'],
    ['F005', '订单退款', '处理支持者的退款'],
    ['F006', '下载订单', '导出订单和收货信息'],
    ['F007', '提现账号', '查看和修改提现支付宝'],
  ],
  资料: [
    ['O001', '实名认证', '查看和提交粉丝站的实名资料'],
    ['O003', '粉丝站资料', '修改头像、名称、简介和认证资料'],
  ],
  账单: [
    ['P000', '公开状态', '公开或隐藏应援账单'],
    ['P001', '编辑账单', '新增和修改账目'],
    ['P002', '应援项目', '查看账单里的应援项目'],
    ['P003', '监督人', '查看账单的监督人'],
  ],
  安全: [
    ['S001', '安全提现', '查看监督人和待审核的提现'],
    ['S002', '安全提现开关', '开启或关闭安全提现'],
    ['S003', '设置监督人', '增加或删除提现监督人'],
  ],
}

const catalogue: StationCatalogue = {
  roler: ROLES,
  access: Object.entries(groups).map(([title, rights]) => ({
    title,
    list: rights.map(([method, name, desc]) => ({ method, title: name, desc })),
  })),
}

/** Any of these rights gives access to the station's projects. */
export const PROJECT_RIGHTS = ['F001', 'F002', 'F003', 'F004', 'F005', 'F006']

export const isRole = (role: number) => role in ROLES

interface Grant {
  role: number
  access: string[]
}

const codes = Object.values(groups).flatMap((rights) => rights.map(([method]) => method))

/** Returns the known rights from a request. */
export const onlyRights = (sent: unknown): string[] =>
  codes.filter((code) => Array.isArray(sent) && sent.includes(code))

/** Describes a change of rights and role for the log. */
export function changeText(before: Grant, after: Grant): string {
  const only = (one: Grant, other: Grant) =>
    Object.values(groups)
      .flat()
      .filter(([code]) => one.access.includes(code) && !other.access.includes(code))
      .map(([, title]) => title)
      .join('、')
  const [given, taken] = [only(after, before), only(before, after)]
  const role = before.role === after.role ? '' : ROLES[after.role]
  const changes = [
    given && `新增权限：${given}`,
    taken && `取消权限：${taken}`,
    role && `角色：${role}`,
  ]
  return changes.filter(Boolean).join('；')
}

area({ '/config/site': () => ({ access: catalogue }) })
