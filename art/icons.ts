import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { brotliDecompressSync } from 'node:zlib'

interface IconSet {
  icons: Record<string, { body: string } | undefined>
}

/**
 * Opens an icon set on first use: it is several megabytes, and a build that finds all pictures drawn
 * never needs it.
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

/** Drawing of an emoji, on a field of 32 units. */
export const emojiBody = bodies(
  () => JSON.parse(brotliDecompressSync(readFileSync('art/emoji.json.br')).toString()),
  'If it is a Fluent emoji, "npm run emoji" fetches it.',
)

/** Drawing of an interface symbol in `currentColor`, on a field of 256 units. */
export const symbolBody = bodies(
  () => createRequire(import.meta.url)('@iconify-json/ph/icons.json'),
  'Phosphor lists its icons by name.',
)
