import { toRaw } from 'vue'

/**
 * Records by their id, each of which is one record however many lists show it: what comes back about it is seen
 * in all of them.
 */
export type RecordsById<Item extends object> = Record<number, Item>

/** How the records stand when something is asked about them. */
export const snapshot = <Item extends object>(known: RecordsById<Item>): RecordsById<Item> =>
  Object.fromEntries(Object.entries(toRaw(known)).map(([id, item]) => [id, { ...toRaw(item) }]))

/**
 * Takes what the service answers about a record, and gives the one record. What has changed since it was
 * asked for is newer than the answer; a record that went since is gone.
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
