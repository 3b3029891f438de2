import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { VantResolver } from '@vant/auto-import-resolver'
import icons from 'unplugin-icons/vite'
import iconsResolver from 'unplugin-icons/resolver'
import components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vitest/config'
import { chunks } from './scripts/chunks.ts'
import { compressed } from './scripts/compressed.ts'
import { iconFont } from './scripts/iconFont.ts'
import { localService } from './scripts/localService.ts'
import { parts } from './scripts/parts.ts'
import { pictures } from './scripts/pictures.ts'
import { popupContents } from './scripts/popupContents.ts'
import { quietButtons } from './scripts/quietButtons.ts'
import { rpx } from './scripts/rpx.ts'
import { vantLayers } from './scripts/vantLayers.ts'

const checks = {
  // On a slow machine the bundler would warn of every start.
  pluginTimings: false,
  // What one page shows in a popup, another may show at once.
  ineffectiveDynamicImport: false,
}

const { resolve } = VantResolver()

/** Finds a component of Vant in its own file: all of them together would come with the first screen. */
function vant(name: string) {
  const found = resolve(name)
  return found && { ...found, from: found.sideEffects!.replace('/style/index', '') }
}

export default defineConfig({
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  plugins: [
    popupContents(),
    parts(),
    // Pictures are public files under their own path, whatever address the build is for.
    vue({
      template: {
        transformAssetUrls: false,
        compilerOptions: { nodeTransforms: [quietButtons] },
      },
    }),
    // Vant's components and the icons are found by their tag; the app's own are imported by name.
    components({
      dirs: [],
      dts: false,
      resolvers: [vant, iconsResolver({ prefix: 'i', enabledCollections: ['ph'] })],
    }),
    // Who listens to the screen hears only those that have a name.
    icons({
      scale: 1,
      iconCustomizer(_collection, _icon, attributes) {
        attributes[':aria-hidden'] = "!$attrs['aria-label']"
      },
    }),
    iconFont(),
    chunks(),
    compressed(),
    pictures(),
    localService(),
  ],
  // As `npm start` does it.
  server: { port: Number(process.env.PORT) || undefined },
  css: { postcss: { plugins: [rpx(), vantLayers()] } },
  build: {
    target: 'es2022',
    // Charts are one large chunk of their own, fetched when the first one shows.
    chunkSizeWarningLimit: 700,
    rolldownOptions: { checks },
  },
  worker: { format: 'es', rolldownOptions: { checks } },
  // Vant comes in small files: bundled anew for each further component, it would reload the page.
  optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm', 'vant'] },
  test: {
    include: ['{src,service,art,scripts}/**/*.test.ts'],
    environment: 'jsdom',
    // A browser of its own for each file, three times as fast as with a process of its own.
    pool: 'vmForks',
    env: { TZ: 'Asia/Shanghai' },
    // A busy machine is slow, not wrong.
    testTimeout: 60_000,
    hookTimeout: 60_000,
    // Its modules import styles, which only Vite can read.
    server: { deps: { inline: ['vant'] } },
  },
})
