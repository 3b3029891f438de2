import type { Plugin } from 'postcss'

/**
 * Turns `24rpx` into a length that follows the width of the app: 750 units span it.
 * `--rpx` is set in `src/styles/base.css`.
 */
export function rpx(): Plugin {
  return {
    postcssPlugin: 'rpx',
    Declaration(declaration) {
      if (!declaration.value.includes('rpx')) return
      declaration.value = declaration.value.replace(
        /(-?[\d.]+)rpx\b/g,
        (_, units: string) => `calc(${units} * var(--rpx))`,
      )
    },
  }
}
