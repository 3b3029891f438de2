import { createRequire } from 'node:module'

const require = createRequire(import.meta.url)

/**
 * Opens an icon set on first use: the file is several megabytes, and a build that finds all
 * pictures drawn never needs it.
 */
function iconSet(title: string, file: string): (name: string) => string {
  let icons: Record<string, { body: string } | undefined> | undefined
  return (name) => {
    icons ??= (require(file) as { icons: Record<string, { body: string }> }).icons
    const body = icons[name]?.body
    if (!body) throw new Error(`${title} has no icon named "${name}"`)
    return body
  }
}

/** Drawing of an emoji, on a field of 32 units. */
export const emojiBody = iconSet('Fluent Emoji', '@iconify-json/fluent-emoji-flat/icons.json')

/** Drawing of an interface symbol in `currentColor`, on a field of 256 units. */
export const symbolBody = iconSet('Phosphor', '@iconify-json/ph/icons.json')
