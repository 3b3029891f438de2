const SIGNS: Record<string, string> = {
  amp: '&',
  lt: '<',
  gt: '>',
  quot: '"',
  apos: "'",
  nbsp: ' ',
}

/**
 * The tags and entities that services write for typed text. Some services keep the typed line break after `<br>`. The
 * number of digits includes every emoji, and excludes codes that are too large for a character.
 */
const MARKUP =
  /(<(?:br|\/p|\/div)(?:[\s/][^<>]*)?>\r?\n?)|<\/?(?:p|div|span)(?:\s[^<>]*)?>|&(?:(amp|lt|gt|quot|apos|nbsp)|#(\d{1,6}|x[\da-f]{1,5}));/gi

/**
 * Returns what a user has typed, for a text that services send as HTML. All other tags are part of the typed text, so a
 * text that was never converted stays as it is.
 */
export const plainText = (sent?: string | null): string =>
  (sent ?? '')
    .replace(MARKUP, (_, lineEnd?: string, sign?: string, code?: string) => {
      if (lineEnd) return '\n'
      if (sign) return SIGNS[sign.toLowerCase()]!
      return code ? String.fromCodePoint(Number(code.replace(/^x/i, '0x'))) : ''
    })
    .trimEnd()

/** Any tag, except those without attributes that services write for the lines of a typed text. */
const FORMAT = /<\/?(?!(?:p|br|div|span)\s*\/?>)[a-z][^<>]*>/i

/** Whether a text that services send as HTML has a format, so that staff must have written it. */
export const isFormatted = (sent: string): boolean => FORMAT.test(sent)

/** Converts these fields to plain text. Call it once, where the record arrives. */
export const withPlainText = <
  Field extends string,
  Sent extends { [name in Field]?: string | null },
>(
  record: Sent,
  ...fields: Field[]
): Sent => ({
  ...record,
  ...Object.fromEntries(fields.map((field) => [field, plainText(record[field])])),
})
