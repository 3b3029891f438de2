import type { RemarkField } from '@/areas/order/orderRecord'

/** Returns the fields for the details that the seller asks for. Text that was typed before stays with its question. */
export const remarksFor = (
  asked: readonly Pick<RemarkField, 'name' | 'isempty'>[] | null | undefined,
  typed: readonly RemarkField[] = [],
): RemarkField[] => {
  const left = [...typed]
  return (asked ?? []).map(({ name: question, isempty }) => {
    const name = question || '额外备注'
    // The same question may appear twice, for example for the names of two people.
    const place = left.findIndex((field) => field.name === name)
    const [answer] = place < 0 ? [] : left.splice(place, 1)
    return { name, isempty, value: answer?.value ?? '' }
  })
}

/** Returns the message about the first required remark that is missing. */
export function remarkObstacle(fields: readonly RemarkField[]): string | undefined {
  const missing = fields.find(({ value, isempty }) => !value.trim() && !isempty)
  return missing && `请填写'${missing.name}'备注信息，此信息为必填`
}
