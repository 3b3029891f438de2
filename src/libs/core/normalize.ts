/** Names of fields that are lists. For them, `null` means an empty list. */
const LISTS =
  /^(list|attrs|btorgs|category|childrens|daily|evtSites|pics|pitems|skus|tags|thumbs|users)$/

/** Names of fields that are numbers: ids, flags, states and kinds. The id of a captcha is a text. */
const NUMBERS = /(?<!ss)id$|^is[a-z]+$|status$|type$|^(original|pf|quality|role)$/

/** Long ids and ids with a leading zero stay texts, because a number would change them. */
const NUMBER = /^-?(0|[1-9]\d{0,14})$/

/**
 * Converts a response into the form that the app expects, so that screens need to handle only one. Some services send
 * ids and states as text, `null` for an empty list, or `null` in place of a deleted record.
 */
export function normalize(value: unknown) {
  if (!value || typeof value !== 'object') return
  if (Array.isArray(value)) {
    if (value.includes(null) && value.every((row) => typeof row === 'object')) {
      value.splice(0, value.length, ...value.filter(Boolean))
    }
    return value.forEach(normalize)
  }
  const record = value as Record<string, unknown>
  for (const name in record) {
    const field = record[name]
    if (field === null && LISTS.test(name)) record[name] = []
    else if (typeof field !== 'string') normalize(field)
    else if (NUMBERS.test(name) && NUMBER.test(field)) record[name] = Number(field)
  }
}
