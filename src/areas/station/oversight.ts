/** Operations against another station that a council can request from staff, by the key sent to the service. */
export const OPERATIONS: Readonly<Record<string, string>> = {
  1: '财务明细查询',
  2: '禁止资金提现',
  3: '经费链接关闭',
  4: '实名材料获取',
}
