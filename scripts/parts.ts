import type { Plugin } from 'vite'

/** Makes each `import()` of the built app call `importPart`, with the names of the files that it needs. */
export function parts(): Plugin {
  return {
    name: 'parts',
    apply: 'build',
    enforce: 'pre',
    config: () => ({
      // Passes the file name even if the part is a single file.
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
