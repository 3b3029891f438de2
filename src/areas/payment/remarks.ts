import type { RemarkField } from '@/areas/order/orderRecord'

/** The fields that a buyer fills, from what the seller asks for. */
export const emptyRemarks = (
  asked: readonly Pick<RemarkField, 'name' | 'isempty'>[] | null | undefined,
): RemarkField[] =>
  (asked ?? []).map(({ name, isempty }) => ({ name: name || '额外备注', isempty, value: '' }))

/** What to say when a required remark is missing. */
export function remarkObstacle(fields: readonly RemarkField[]): string | undefined {
  const missing = fields.find(({ value, isempty }) => !value.trim() && !Number(isempty))
  return missing && `请填写'${missing.name}'备注信息，此信息为必填`
}
