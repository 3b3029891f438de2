import { fileURLToPath } from 'node:url'
import { normalizePath, type Plugin, type Rolldown } from 'vite'

/**
 * Decides which files the app is sent in, so that however many pages it has, the first screen comes in one
 * go and any other page opens with three files at most:
 *
 * - `index`: what the first screen needs, the home tab included; `vendor` has what of it others made, and
 *   outlives a new version of the app
 * - `launch`: what every start needs besides, a moment later
 * - `common`: what pages of several folders share
 * - a file for each folder of pages: what only they share
 * - a file for each page
 */
const src = normalizePath(fileURLToPath(new URL('../src/', import.meta.url)))
const FIRST = ['main.ts']
const LAUNCH = [
  'shell/launch.ts',
  'shell/PullRefresh.vue',
  'shell/Admission.vue',
  // It must be there when nothing can be fetched any more.
  'pages/request-failed.vue',
]

const textOf = (file: Rolldown.OutputAsset | Rolldown.OutputChunk) =>
  file.type === 'chunk' ? file.code : String(file.source)

/** The folder of a page: `pages-market` for `pages/market/list.vue`. Some pages stand in none but `pages`. */
function folder(id: string): string | undefined {
  const [place, ...path] = id.replace(src, '').split('/')
  if (place !== 'pages') return undefined
  return path.length > 1 ? `${place}-${path[0]}` : place
}

/** The name of the file for each module; those without one stay with the one page that needs them. */
function divide(bundle: Rolldown.PluginContext): Map<string, string> {
  const names = new Map<string, string>()

  /** Everything that comes with some modules, but for what has its place already. */
  function needs(roots: string[]): Set<string> {
    const found = new Set<string>()
    const visit = (id: string) => {
      if (found.has(id) || names.has(id)) return
      found.add(id)
      bundle.getModuleInfo(id)?.importedIds.forEach(visit)
    }
    roots.forEach(visit)
    return found
  }

  const ids = [...bundle.getModuleIds()]
  const entries = ids.filter((id) => bundle.getModuleInfo(id)?.isEntry)
  const own = (files: string[]) => files.map((file) => src + file)
  for (const id of needs([...entries, ...own(FIRST)])) {
    names.set(id, id.includes('node_modules') ? 'vendor' : 'index')
  }
  for (const id of needs(own(LAUNCH))) names.set(id, 'launch')

  /** What is fetched on its own (pages, and what they show later), by the modules that come with it. */
  const users = new Map<string, string[]>()
  for (const fetched of ids.filter((id) => bundle.getModuleInfo(id)?.dynamicImporters.length)) {
    for (const id of needs([fetched])) users.set(id, [...(users.get(id) ?? []), fetched])
  }
  for (const [id, fetched] of users) {
    const folders = new Set(fetched.map(folder))
    const isShared = fetched.length > 1 && fetched.some(folder)
    if (isShared) names.set(id, (folders.size === 1 && [...folders][0]) || 'common')
  }
  return names
}

/**
 * Styles that the document does not link travel inside the script they belong to: a file less, and never in
 * the wrong order.
 */
function encloseStyles(bundle: Rolldown.OutputBundle) {
  const files = Object.values(bundle)
  const documents = files.filter(({ fileName }) => fileName.endsWith('.html')).map(textOf)
  const enclosed = new Set<string>()
  for (const chunk of files.filter((file) => file.type === 'chunk')) {
    const styles = chunk.viteMetadata!.importedCss
    for (const name of styles) {
      if (documents.some((text) => text.includes(name))) continue
      const sheet = `{textContent:${JSON.stringify(textOf(bundle[name]!).trim())}}`
      chunk.code += `document.head.append(Object.assign(document.createElement("style"),${sheet}));`
      styles.delete(name)
      enclosed.add(name)
    }
  }
  for (const name of enclosed) delete bundle[name]
}

export function chunks(): Plugin {
  let names = new Map<string, string>()
  return {
    name: 'chunks',
    apply: 'build',
    buildEnd() {
      names = divide(this)
    },
    enforce: 'post',
    generateBundle(_, bundle) {
      encloseStyles(bundle)
    },
    transformIndexHtml: {
      order: 'post',
      // Who comes by a link to another page needs more than the first screen, and at the same time.
      handler(_, { bundle = {} }) {
        const files = Object.values(bundle)
          .filter((file) => file.type === 'chunk' && file.moduleIds.length)
          .filter(({ name }) => name === 'common' || name === 'launch')
          .map(({ fileName }) => fileName)
        const children = `
      if (/^#.pages.(?!index.index)/.test(location.hash))
        for (const href of ${JSON.stringify(files)})
          document.head.append(Object.assign(document.createElement('link'), { rel: 'modulepreload', href }))
    `
        return [{ tag: 'script', children, injectTo: 'head' }]
      },
    },
    config: () => ({
      build: {
        rolldownOptions: {
          output: {
            codeSplitting: {
              groups: [{ name: (id) => names.get(id) ?? null }],
              // What a module needs has a place of its own, or comes along anyway.
              includeDependenciesRecursively: false,
            },
          },
        },
      },
    }),
  }
}
