import { fileURLToPath } from 'node:url'
import { normalizePath, type Plugin, type Rolldown } from 'vite'
import { isAhead } from './popupContents.ts'

/**
 * Divides the app into files. The first screen needs only a few, any other page at most three more, and a shared link
 * little more than its content:
 *
 * - `index`: the first screen, including the home tab
 * - `vendor`: packages that the first screen needs. This file stays cached after an update of the app
 * - `launch`: everything else that each start needs, loaded a moment later
 * - a file for each page, and for content that only its popups need
 * - `pages-market` and the like: modules that several pages of only this folder use
 * - `common`: modules that shareable pages of several folders show
 * - `linked-market` and the like: modules that only shareable pages of this folder show, but other pages use as well
 * - `more`: all other modules that pages of several folders use, such as forms and payments
 */
const src = normalizePath(fileURLToPath(new URL('../src/', import.meta.url)))
const FIRST = ['main.ts']
const LAUNCH = [
  'shell/launch.ts',
  'shell/PullRefresh.vue',
  'shell/Admission.vue',
  // This page has to be loaded early, because it appears when the connection is lost.
  'pages/request-failed.vue',
]

const textOf = (file: Rolldown.OutputAsset | Rolldown.OutputChunk) =>
  file.type === 'chunk' ? file.code : String(file.source)

/** Returns the folder of a page: `pages-market` for `pages/market/list.vue`, or `pages` if it is in no subfolder. */
function folder(id: string): string | undefined {
  const [place, ...path] = id.replace(src, '').split('/')
  if (place !== 'pages') return undefined
  return path.length > 1 ? `${place}-${path[0]}` : place
}

/** Pages that contain this component can be shared. */
const SHARING = `${src}components/sharing/ShareSheet.vue`

/** Returns the file name for each module. Modules without a name are only used by one page, and stay in its file. */
function divide(bundle: Rolldown.PluginContext) {
  const names = new Map<string, string>()

  /**
   * Returns all modules that `roots` import and that have no file yet. With `popups`, includes the content of popups.
   */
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

  /** For each module, the separately loaded modules (such as pages) that need it, now or for a popup. */
  const users = new Map<string, string[]>()
  /** For each module, the folders of the shareable pages that show it. */
  const links = new Map<string, Set<string>>()
  const linked = new Set<string>()
  const isLoadedLater = (id: string) =>
    bundle.getModuleInfo(id)?.dynamicImporters.some((importer) => !isAhead(importer))
  for (const user of ids.filter(isLoadedLater)) {
    const all = needs([user], true)
    for (const id of all) users.set(id, [...(users.get(id) ?? []), user])
    const place = folder(user)
    if (!place || !all.has(SHARING)) continue
    linked.add(user)
    for (const id of needs([user])) links.set(id, (links.get(id) ?? new Set()).add(place))
  }
  for (const [id, all] of users) {
    const [place, ...others] = new Set(all.map(folder))
    if (all.length < 2 || !all.some(folder)) continue
    const [link, ...further] = links.get(id) ?? []
    if (link) names.set(id, further.length ? 'common' : link.replace('pages', 'linked'))
    else names.set(id, others.length ? 'more' : place!)
  }
  return { names, linked }
}

/**
 * Moves styles that the document doesn't link into the script that needs them. This saves a request, and they always
 * load in the right order.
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
 * Adds a script to the document that preloads the files of the requested page. For a shareable page these are all of
 * its files, for any other page those that most pages need.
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
              // Dependencies already have their own file, or belong to the page's file.
              includeDependenciesRecursively: false,
            },
          },
        },
      },
    }),
  }
}
