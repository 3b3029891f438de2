import { defineConfig } from '@playwright/test'
import { launchOptions } from './scripts/browser.js'

/** Journeys: a person on a phone, against the built app and the local service. */
export default defineConfig({
  testDir: 'tests',
  globalSetup: './tests/build.ts',
  fullyParallel: true,
  workers: '100%',
  // A busy machine is slow, not wrong.
  timeout: 180_000,
  expect: { timeout: 40_000 },
  reporter: 'list',
  use: {
    viewport: { width: 375, height: 812 },
    isMobile: true,
    hasTouch: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    // Journeys look at what is there, not at what slides out.
    reducedMotion: 'reduce',
    screenshot: 'only-on-failure',
    launchOptions: launchOptions(),
  },
})
