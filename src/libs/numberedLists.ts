/**
 * Converts fields back into lists. The service sends a list that is indexed by id, such as category names, as an object
 * if an id is missing. The converted list has an empty text in its place.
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

/** Returns the options of a picker from names indexed by id. */
export const choicesOf = (names: readonly string[] | Readonly<Record<number, string>> = []) =>
  Object.entries(names)
    .map(([id, name]) => ({ id: Number(id), name }))
    .filter(({ name }) => name)
