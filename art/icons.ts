import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { brotliDecompressSync } from 'node:zlib'

interface IconSet {
  icons: Record<string, { body: string } | undefined>
}

/**
 * Returns a lookup for the drawings of an icon set. The set is several megabytes large and is loaded on first use,
 * because a build with no stale pictures doesn't need it.
 */
function bodies(open: () => unknown, hint: string): (name: string) => string {
  let set: IconSet | undefined
  return (name) => {
    set ??= open() as IconSet
    const body = set.icons[name]?.body
    if (!body) throw new Error(`there is no drawing named "${name}". ${hint}`)
    return body
  }
}

/** Returns the drawing of an emoji, in a 32 × 32 view box. */
export const emojiBody = bodies(
  () => JSON.parse(brotliDecompressSync(readFileSync('art/emoji.json.br')).toString()),
  'If it is a Fluent emoji, "npm run emoji" fetches it.',
)

/** Returns the drawing of an interface symbol in `currentColor`, in a 256 × 256 view box. */
export const symbolBody = bodies(
  () => createRequire(import.meta.url)('@iconify-json/ph/icons.json'),
  'Phosphor lists its icons by name.',
)
