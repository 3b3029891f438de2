import { fileURLToPath } from 'node:url'
import { normalizePath, type Plugin, type Rolldown } from 'vite'
import { isAhead } from './popupContents.ts'

/**
 * Decides which files the app is sent in, so that however many pages it has, the first screen comes in one
 * go, any other page opens with three files at most, and who comes by a link that a friend has shared waits for
 * little more than what they read:
 *
 * - `index`: what the first screen needs, the home tab included; `vendor` has what of it others made, and
 *   outlives a new version of the app
 * - `launch`: what every start needs besides, a moment later
 * - a file for each page, and for what only its popups need
 * - a file for each folder of pages: what only they share
 * - `common`: of what pages of several folders share, that which shared links show; what only those to one folder
 *   do is in a file of its own, `linked-market`
 * - `more`: the rest of it, such as forms and ways to pay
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

/** Whoever can open it can share the page. */
const SHARING = `${src}components/sharing/ShareSheet.vue`

/** The name of the file for each module; those without one stay with the one page that needs them. */
function divide(bundle: Rolldown.PluginContext) {
  const names = new Map<string, string>()

  /** Everything that comes with some modules, but for what has its place already; with what their popups need. */
  function needs(roots: string[], popups = false): Set<string> {
    const found = new Set<string>()
    const visit = (id: string) => {
      if (found.has(id) || names.has(id)) return
      found.add(id)
      const module = bundle.getModuleInfo(id)
      module?.importedIds.forEach(visit)
      if (popups && isAhead(id)) module?.dynamicallyImportedIds.forEach(visit)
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

  /** What is fetched on its own, such as pages, by the modules that it needs sooner or later. */
  const users = new Map<string, string[]>()
  /** The folders of the pages that people share, by the modules that such a page shows. */
  const links = new Map<string, Set<string>>()
  const linked = new Set<string>()
  const isFetched = (id: string) =>
    bundle.getModuleInfo(id)?.dynamicImporters.some((importer) => !isAhead(importer))
  for (const fetched of ids.filter(isFetched)) {
    const all = needs([fetched], true)
    for (const id of all) users.set(id, [...(users.get(id) ?? []), fetched])
    const place = folder(fetched)
    if (!place || !all.has(SHARING)) continue
    linked.add(fetched)
    for (const id of needs([fetched])) links.set(id, (links.get(id) ?? new Set()).add(place))
  }
  for (const [id, fetched] of users) {
    const [place, ...others] = new Set(fetched.map(folder))
    if (fetched.length < 2 || !fetched.some(folder)) continue
    const [link, ...further] = links.get(id) ?? []
    if (link) names.set(id, further.length ? 'common' : link.replace('pages', 'linked'))
    else names.set(id, others.length ? 'more' : place!)
  }
  return { names, linked }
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

/**
 * The document fetches at once what a link to another page than the first needs: of a page that people share all
 * its files, of any other those that most of them need.
 */
function fetchLinked(bundle: Rolldown.OutputBundle, linked: Set<string>) {
  const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
  const filesOf = (chunk: Rolldown.OutputChunk, found = new Set<string>()) => {
    if (found.has(chunk.fileName) || /^(index|vendor)$/.test(chunk.name)) return found
    found.add(chunk.fileName)
    for (const name of chunk.imports) filesOf(bundle[name] as Rolldown.OutputChunk, found)
    return found
  }
  const others = new Set(
    chunks
      .filter(({ name }) => /^(launch|more)$/.test(name))
      .flatMap((chunk) => [...filesOf(chunk)]),
  )
  const pages = chunks
    .filter(({ facadeModuleId }) => linked.has(facadeModuleId!))
    .map((chunk) => [chunk.facadeModuleId!.slice(src.length, -'.vue'.length), [...filesOf(chunk)]])
  return `
      const [, page] = /^#.(pages.[^?]+)/.exec(location.hash) ?? []
      if (page && page !== 'pages/index/index')
        for (const href of ${JSON.stringify(Object.fromEntries(pages))}[page] ?? ${JSON.stringify([...others])})
          document.head.append(Object.assign(document.createElement('link'), { rel: 'modulepreload', href }))
    `
}

export function chunks(): Plugin {
  let names = new Map<string, string>()
  let linked = new Set<string>()
  return {
    name: 'chunks',
    apply: 'build',
    buildEnd() {
      ;({ names, linked } = divide(this))
    },
    enforce: 'post',
    generateBundle(_, bundle) {
      encloseStyles(bundle)
    },
    transformIndexHtml: {
      order: 'post',
      handler: (_, { bundle = {} }) => [
        { tag: 'script', children: fetchLinked(bundle, linked), injectTo: 'head' },
      ],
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
