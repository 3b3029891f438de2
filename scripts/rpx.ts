import type { Plugin } from 'postcss'

/**
 * Converts `24rpx` into a length relative to the app's width, which is 750rpx. `--rpx` is set in `src/styles/base.css`.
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
