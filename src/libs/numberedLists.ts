/**
 * Converts fields back into lists. Some lists are indexed by a number, such as the names of categories by their id. The
 * service sends them as objects if a number is missing. The list has an empty text in its place.
 */
export function withLists<Sent extends object>(record: Sent, ...fields: (keyof Sent)[]): Sent {
  const mended = { ...record }
  for (const field of fields) {
    const sent = record[field]
    if (!sent || Array.isArray(sent)) continue
    const list: unknown[] = []
    for (const [number, item] of Object.entries(sent)) list[Number(number)] = item
    mended[field] = Array.from(list, (item) => item ?? '') as Sent[keyof Sent]
  }
  return mended
}

/** What can be chosen from names by their number. */
export const choicesOf = (names: readonly string[] | Readonly<Record<number, string>> = []) =>
  Object.entries(names)
    .map(([id, name]) => ({ id: Number(id), name }))
    .filter(({ name }) => name)
