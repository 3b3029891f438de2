import { toRaw } from 'vue'

/**
 * Records by their id, each of which is one record however many lists show it: what comes back about it is seen
 * in all of them.
 */
export type Known<Item extends object> = Record<number, Item>

/** How the records stand when something is asked about them. */
export const asKnown = <Item extends object>(known: Known<Item>): Known<Item> =>
  Object.fromEntries(Object.entries(toRaw(known)).map(([id, item]) => [id, { ...toRaw(item) }]))

/**
 * Takes what the service answers about a record, and gives the one record. What has changed since it was
 * asked for is newer than the answer; a record that went since is gone.
 */
export function learn<Item extends { id: number }>(
  known: Known<Item>,
  answer: Item,
  asked?: Known<Item>,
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
