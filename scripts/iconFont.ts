import type { Plugin } from 'vite'

/**
 * Vant's styles contain its icon font, so every page would load it. This moves the font into its own file, which is
 * loaded with the first icon.
 */
export function iconFont(): Plugin {
  let base: string
  return {
    name: 'icon-font',
    apply: 'build',
    enforce: 'post',
    configResolved(config) {
      ;({ base } = config)
    },
    generateBundle(_, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.type !== 'asset' || !file.fileName.endsWith('.css')) continue
        file.source = String(file.source).replace(/data:font[^,]*,([^)]+)/, (_, font: string) => {
          const source = Buffer.from(font, 'base64')
          const id = this.emitFile({ type: 'asset', name: 'icons.woff2', source })
          return base + this.getFileName(id)
        })
      }
    },
  }
}
