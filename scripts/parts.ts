import type { Plugin } from 'vite'

/** Each `import()` of the built app goes through `importPart`, with the names of the files that it needs. */
export function parts(): Plugin {
  return {
    name: 'parts',
    apply: 'build',
    enforce: 'pre',
    config: () => ({
      // A part that is a single file is named, too.
      build: {
        modulePreload: {
          polyfill: false,
          resolveDependencies: (file, files) => (files.length ? files : [file]),
        },
      },
    }),
    load: {
      filter: { id: /^\0vite\/preload-helper\.js$/ },
      handler: () => `export { importPart as __vitePreload } from '@/platform/code'`,
    },
  }
}
