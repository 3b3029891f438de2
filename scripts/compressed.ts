import { writeFile } from 'node:fs/promises'
import { promisify } from 'node:util'
import { brotliCompress, gzip } from 'node:zlib'
import type { Plugin } from 'vite'

const ways = { br: promisify(brotliCompress), gz: promisify(gzip) }

/** Adds compressed copies of every built file. The server sends the one that the browser supports. */
export function compressed(): Plugin {
  return {
    name: 'compressed',
    // The page with all components is only used locally.
    apply: ({ root }, { command }) => command === 'build' && !root,
    async writeBundle({ dir }, bundle) {
      const copies = Object.values(bundle).flatMap((file) => {
        const content = Buffer.from(file.type === 'chunk' ? file.code : file.source)
        return Object.entries(ways).map(async ([ending, compress]) =>
          writeFile(`${dir}/${file.fileName}.${ending}`, await compress(content)),
        )
      })
      await Promise.all(copies)
    },
  }
}
