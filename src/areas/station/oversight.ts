/** What a council station can ask staff to do about another one, by the text that travels. */
export const OPERATIONS: Readonly<Record<string, string>> = {
  1: '财务明细查询',
  2: '禁止资金提现',
  3: '经费链接关闭',
  4: '实名材料获取',
}
