import { defineConfig } from '@playwright/test'
import { launchOptions } from './scripts/browser.js'

/** Journeys: a user on a phone, with the built app and the local service. */
export default defineConfig({
  testDir: 'tests',
  globalSetup: './tests/build.ts',
  fullyParallel: true,
  // A journey keeps more than one processor busy. More workers would take just as long.
  workers: '65%',
  // Long timeouts, because a busy machine is slow.
  timeout: 180_000,
  expect: { timeout: 40_000 },
  reporter: 'list',
  use: {
    viewport: { width: 375, height: 812 },
    isMobile: true,
    hasTouch: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    // Journeys check results, not animations.
    reducedMotion: 'reduce',
    screenshot: 'only-on-failure',
    launchOptions: launchOptions(),
  },
})
