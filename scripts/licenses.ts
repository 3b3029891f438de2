import { readFileSync } from 'node:fs'
import type { Plugin, Rolldown } from 'vite'

const FILE = 'licenses.txt'

/** Licences that Vite doesn't find, because it only reads one file of each package that the app's scripts contain. */
const OTHERS = {
  'Emoji and icons': 'art/license.txt',
  'SQLite, in the worker of the database': 'node_modules/@sqlite.org/sqlite-wasm/LICENSE.md',
  'Notice of echarts': 'node_modules/echarts/NOTICE',
  'd3, as a part of echarts': 'node_modules/echarts/licenses/LICENSE-d3',
  'classnames, as a part of vue-advanced-cropper': 'node_modules/classnames/LICENSE',
  'debounce, as a part of vue-advanced-cropper': 'node_modules/debounce/LICENSE',
}

/** Writes the licences of everything in the built app into one file. */
export function licenses(): Plugin {
  return {
    name: 'licenses',
    config: () => ({ build: { license: { fileName: FILE } } }),
    generateBundle: {
      order: 'post',
      handler(_, bundle) {
        const file = bundle[FILE] as Rolldown.OutputAsset
        for (const [name, path] of Object.entries(OTHERS)) {
          file.source += `\n## ${name}\n\n${readFileSync(path, 'utf8').trim()}\n`
        }
      },
    },
  }
}
