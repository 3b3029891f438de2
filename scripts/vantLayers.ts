import { readFileSync } from 'node:fs'
import type { Plugin } from 'postcss'
import { normalizePath } from 'vite'

/** One layer for each possible number of styles that a Vant component depends on. */
const LAYERS = Array.from({ length: 30 }, (_, parts) => `vant${parts}`)

/**
 * Makes the order of Vant's styles independent of the order in which pages load them. Otherwise a toast, which is built
 * on a popup, turns white if the popup's styles are loaded after its own. Each component's styles are in a layer above
 * those of the components that it uses, and all of them are below the app's own styles.
 */
export function vantLayers(): Plugin {
  return {
    postcssPlugin: 'vant-layers',
    Once(root, { AtRule }) {
      const file = normalizePath(root.source?.input.file ?? '')
      const [, folder, component] = /^(.*\/vant\/es\/)([\w-]+)\/\w+\.css$/.exec(file) ?? []
      if (!folder) return
      // A component's style module imports the styles of all components that it uses, and its own.
      const parts =
        component === 'style'
          ? 0
          : readFileSync(`${folder}${component}/style/index.mjs`, 'utf8').split('import').length - 1
      const layer = new AtRule({ name: 'layer', params: LAYERS[parts]! })
      layer.append(root.nodes)
      root.append(new AtRule({ name: 'layer', params: ['reset', ...LAYERS].join(', ') }), layer)
    },
  }
}
