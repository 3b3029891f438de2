/** Shared records by id. All lists show the same object, so an update is visible in each of them. */
export type RecordsById<Item extends object> = Record<number, Item>

/** Merges a record from a response into the shared one, and returns that. */
export function updateRecord<Item extends { id: number }>(
  known: RecordsById<Item>,
  answer: Item,
): Item {
  const { id } = answer
  if (known[id]) Object.assign(known[id], answer)
  else known[id] = answer
  return known[id]!
}
