import type { Plugin } from 'vite'
import { parse } from 'vue/compiler-sfc'

/**
 * The content of a popup isn't needed before a tap. This plugin loads it after the page, by `preloadedComponent`, so
 * that pages can import it normally.
 */
const AHEAD = 'ahead:'

/** Whether a module is a placeholder for popup content that is loaded later. */
export const isAhead = (id: string) => id.startsWith(`\0${AHEAD}`)

interface Node {
  tag?: string
  children?: unknown[]
}

/** Returns the components that a template uses only in popups. */
function inPopups(template: Node): Set<string> {
  const [within, outside] = [new Set<string>(), new Set<string>()]
  const visit = ({ tag = '', children = [] }: Node, isWithin: boolean) => {
    const names = isWithin ? within : outside
    names.add(tag)
    for (const child of children) visit(child as Node, isWithin || tag === 'PopUp')
  }
  visit(template, false)
  return new Set([...within].filter((name) => !outside.has(name)))
}

export function popupContents(): Plugin {
  return {
    name: 'popup-contents',
    apply: 'build',
    enforce: 'pre',
    transform: {
      filter: { id: /\.vue$/, code: '<PopUp' },
      handler(code) {
        const names = inPopups(parse(code).descriptor.template!.ast!)
        return code.replace(
          /(?<=^import (\w+)(?:, \{ type .+\})? from ')(?=.+\.vue'$)/gm,
          (_, name: string) => (names.has(name) ? AHEAD : ''),
        )
      },
    },
    resolveId: {
      filter: { id: /^ahead:/ },
      async handler(source, importer) {
        const piece = await this.resolve(source.slice(AHEAD.length), importer)
        return `\0${AHEAD}${piece!.id}.js`
      },
    },
    load: {
      filter: { id: /^\0ahead:/ },
      handler: (id) => `
        import { preloadedComponent } from '@/components/loading/lazyComponent'
        export default preloadedComponent(() => import('${id.slice(AHEAD.length + 1, -'.js'.length)}'))
      `,
    },
  }
}
