import type { RemarkField } from '@/areas/order/orderRecord'
import { number, refuse, rowsOf, text, typedText } from '../../core/area'

/** Checks for the items that a buyer has selected in a shop or project. */

/** Returns the number of pieces by item id. */
export function wantedPieces(sent: unknown): Map<number, number> {
  const wanted = new Map<number, number>()
  for (const { id, nums } of rowsOf(sent)) {
    wanted.set(number(id), (wanted.get(number(id)) ?? 0) + number(nums))
  }
  return wanted
}

/** Refuses an item that was renamed since the buyer saw it, because it may be a different one. */
export function requireSameName(now: string, shown: unknown = now) {
  if (shown !== now) refuse('内容有变动，请确认后重新购买')
}

/** Refuses more pieces than are in stock, and more than one user may buy. */
export function requireAvailable(
  { name, maxbuy }: { name: string; maxbuy: number },
  nums: number,
  { store, bought = 0 }: { store: number; bought?: number },
) {
  if (!Number.isInteger(nums) || nums < 1) refuse('购买数量不正确')
  if (nums > store) refuse(`「${name}」库存不足`)
  if (maxbuy && nums + bought > maxbuy) refuse(`「${name}」每人限购${maxbuy}件`)
}

/**
 * Returns the buyer's remarks. Refuses them if the seller has changed the fields in the meantime, because a remark
 * could end up under a different question.
 */
export function remarksOf(fields: readonly Omit<RemarkField, 'value'>[], sent: unknown) {
  const answers = rowsOf(sent)
  const isSame =
    answers.length === fields.length &&
    fields.every(({ name }, index) => !name || text(answers[index]!.name) === name)
  if (!isSame) refuse('卖家要求的备注有变动，请核对')
  return fields.map(({ name, isempty }, index) => {
    const value = typedText(answers[index]?.value, 200, name || '额外备注')
    if (!value && !isempty) refuse(`请填写'${name}'备注信息，此信息为必填`)
    return { name, isempty, value }
  })
}
