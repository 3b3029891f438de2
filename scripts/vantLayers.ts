import { readFileSync } from 'node:fs'
import type { Plugin } from 'postcss'
import { normalizePath } from 'vite'

/** More parts than any of Vant's components is built of. */
const LAYERS = Array.from({ length: 30 }, (_, parts) => `vant${parts}`)

/**
 * Which of Vant's styles the browser gets first depends on the pages somebody opens, and a toast turned
 * white when those of the popup under it came after its own. So the styles of each component stand in a
 * layer above those of the parts it is built of, and all of them below the app's own.
 */
export function vantLayers(): Plugin {
  return {
    postcssPlugin: 'vant-layers',
    Once(root, { AtRule }) {
      const file = normalizePath(root.source?.input.file ?? '')
      const [, folder, component] = /^(.*\/vant\/es\/)([\w-]+)\/\w+\.css$/.exec(file) ?? []
      if (!folder) return
      // A component lists the styles it needs: those of its parts, of their parts, and its own.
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
