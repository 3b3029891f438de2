import { availableParallelism } from 'node:os'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { VantResolver } from '@vant/auto-import-resolver'
import icons from 'unplugin-icons/vite'
import iconsResolver from 'unplugin-icons/resolver'
import components from 'unplugin-vue-components/vite'
import type { Plugin } from 'vite'
import { defineConfig } from 'vitest/config'
import { chunks } from './scripts/chunks.ts'
import { compressed } from './scripts/compressed.ts'
import { iconFont } from './scripts/iconFont.ts'
import { licenses } from './scripts/licenses.ts'
import { localService } from './scripts/localService.ts'
import { parts } from './scripts/parts.ts'
import { pictures } from './scripts/pictures.ts'
import { popupContents } from './scripts/popupContents.ts'
import { quietButtons } from './scripts/quietButtons.ts'
import { rpx } from './scripts/rpx.ts'
import { vantLayers } from './scripts/vantLayers.ts'

const checks = {
  // On a slow machine, the bundler would warn at every start.
  bundlerTimings: false,
  // A component can be loaded later for a popup on one page, and at once on another.
  ineffectiveDynamicImport: false,
}

const { resolve } = VantResolver()

/** Imports each Vant component from its own file. Importing all of them would slow down the first screen. */
function vant(name: string) {
  const found = resolve(name)
  const ownField = name === 'VanField' && '@/components/fields/textField'
  return found && { ...found, from: ownField || found.sideEffects!.replace('/style/index', '') }
}

/**
 * With a single worker, Vitest 4 runs all test files in one context, where they share records, clocks and mocks. So there
 * are at least two, also on a machine with two processors and with `--maxWorkers=1`.
 */
const severalWorkers: Plugin = {
  name: 'several-workers',
  configureVitest({ project: { config } }) {
    config.maxWorkers = Math.max(config.maxWorkers ?? availableParallelism() - 1, 2)
  },
}

export default defineConfig({
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  plugins: [
    popupContents(),
    parts(),
    // Pictures are public files with fixed paths, so templates refer to them directly.
    vue({
      template: {
        transformAssetUrls: false,
        compilerOptions: { nodeTransforms: [quietButtons] },
      },
    }),
    // Vant components and icons are imported automatically by their tag. The app's own components need an import.
    components({
      dirs: [],
      dts: false,
      resolvers: [vant, iconsResolver({ prefix: 'i', enabledCollections: ['ph'] })],
    }),
    // Screen readers skip icons without a label.
    icons({
      scale: 1,
      iconCustomizer(_collection, _icon, attributes) {
        attributes[':aria-hidden'] = "!$attrs['aria-label']"
      },
    }),
    iconFont(),
    chunks(),
    licenses(),
    compressed(),
    pictures(),
    localService(),
    severalWorkers,
  ],
  // Uses the same port variable as `npm start`.
  server: { port: Number(process.env.PORT) || undefined },
  css: { postcss: { plugins: [rpx(), vantLayers()] } },
  build: {
    target: 'es2022',
    // The charts library is one large chunk, loaded with the first chart.
    chunkSizeWarningLimit: 700,
    rolldownOptions: { checks },
  },
  worker: { format: 'es', rolldownOptions: { checks } },
  // Vant consists of many small files. Pre-bundling would reload the page for each newly used component.
  optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm', 'vant'] },
  test: {
    include: ['{src,service,art,scripts}/**/*.test.ts'],
    environment: 'jsdom',
    // Runs each file in its own VM context, which is three times as fast as its own process.
    pool: 'vmForks',
    env: { TZ: 'Asia/Shanghai' },
    // Allows for a busy machine.
    testTimeout: 60_000,
    hookTimeout: 60_000,
    // Vant's modules import styles, which only Vite can load.
    server: { deps: { inline: ['vant'] } },
  },
})
