import { dayText, formatDate, priceText } from '@/libs/core'
import { idolsStatus } from '@/libs/constants'
import { withDefaults } from '@/libs/withDefaults'
import type { StationProject } from './consoleRecord'
import { leftOf } from './consoleRules'
import { isSplash, ONLINE, TASK } from './projectRecord'

/** Returns the two lines below a project's title in its station's own list. */
export function stationLines(sent: StationProject): [string, string] {
  const none = { value: 0, donation: 0, deposit: 0, joinstat: 0, coins: 0 }
  const project = withDefaults(sent, none)
  const { status, ostype, joinstat, reserve, value, donation, start, expire } = project
  if (status !== ONLINE) {
    return [project.desc, `状态：${idolsStatus[status]?.name ?? ''}`]
  }
  const term = `${dayText(start)} ~ ${dayText(expire)}`
  if (ostype === TASK) return [`参与者：${joinstat}名/${project.coins}Kiv币`, term]
  if (isSplash(project))
    return [`支持者：${joinstat}名`, `开屏日期：${dayText(formatDate(reserve))}`]
  if (!project.isexpire) return [`已卖${value}件/获得${priceText(donation)}`, term]
  const left = priceText(leftOf(project))
  return [`累计销售：${value}件`, `待提现：${left}/${priceText(donation)}`]
}
