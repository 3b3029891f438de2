import { toRaw } from 'vue'

/** Shared records by id. All lists show the same object, so an update is visible in each of them. */
export type RecordsById<Item extends object> = Record<number, Item>

/** Copies the records before a request, so that `updateRecord` can detect later changes. */
export const snapshot = <Item extends object>(known: RecordsById<Item>): RecordsById<Item> =>
  Object.fromEntries(Object.entries(toRaw(known)).map(([id, item]) => [id, { ...toRaw(item) }]))

/**
 * Merges a record from a response into the shared one and returns it. `asked` is the snapshot from before the request:
 * fields that have changed since then keep their newer values, and a record deleted since then stays deleted.
 */
export function updateRecord<Item extends { id: number }>(
  known: RecordsById<Item>,
  answer: Item,
  asked?: RecordsById<Item>,
): Item | undefined {
  const { id } = answer
  const item = known[id]
  const before = asked?.[id]
  if (!item) {
    if (!before) known[id] = answer
    return known[id]
  }
  const isOld = (key: keyof Item) => !asked || toRaw(item)[key] === before?.[key]
  for (const key of Object.keys(answer) as (keyof Item)[]) if (isOld(key)) item[key] = answer[key]
  return item
}
