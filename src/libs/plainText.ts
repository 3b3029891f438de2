/** Characters by the names that services write for them in typed text, in upper or lower case. */
const SIGNS = new Map(
  Object.entries({
    amp: '&',
    lt: '<',
    gt: '>',
    quot: '"',
    apos: "'",
    nbsp: ' ',
    ldquo: '“',
    rdquo: '”',
    lsquo: '‘',
    rsquo: '’',
    hellip: '…',
    mdash: '—',
    middot: '·',
  }),
)

/**
 * The tags and entities that services write for typed text. Some services keep the typed line break after `<br>`. The
 * number of digits includes every emoji, and excludes codes that are too large for a character.
 */
const MARKUP =
  /(<(?:br|\/p|\/div)(?:[\s/][^<>]*)?>\r?\n?)|<\/?(?:p|div|span)(?:\s[^<>]*)?>|&(?:([a-z]+)|#(\d{1,6}|x[\da-f]{1,5}));/gi

/**
 * Returns what a user has typed, for a text that services send as HTML. All other tags are part of the typed text, so a
 * text that was never converted stays as it is.
 */
export const plainText = (sent?: string | null): string =>
  (sent ?? '')
    .replace(MARKUP, (markup, lineEnd?: string, sign?: string, code?: string) => {
      if (lineEnd) return '\n'
      if (sign) return SIGNS.get(sign.toLowerCase()) ?? markup
      return code ? String.fromCodePoint(Number(code.replace(/^x/i, '0x'))) : ''
    })
    .trimEnd()

/** Any tag, except those without attributes that services write for the lines of a typed text. */
const FORMAT = /<\/?(?!(?:p|br|div|span)\s*\/?>)[a-z][^<>]*>/i

/** Named characters, such as `&copy;`. */
const NAMED = /&([a-z]+\d*);/gi

/**
 * Whether a text that services send as HTML has a format, so that staff must have written it. Only their editors write
 * the names of rare characters.
 */
export const isFormatted = (sent = ''): boolean =>
  FORMAT.test(sent) || [...sent.matchAll(NAMED)].some(([, name]) => !SIGNS.has(name!.toLowerCase()))

/**
 * Returns a description for `<StoryCard>`. Staff write HTML and users type text, and the service sends both as HTML. Only
 * the markup tells them apart.
 */
export const storyOf = (sent?: string): { text?: string; html?: string } =>
  isFormatted(sent) ? { html: sent } : { text: plainText(sent) }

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
