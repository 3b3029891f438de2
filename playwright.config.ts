import { defineConfig } from '@playwright/test'
import chromium from '@sparticuz/chromium'

/** Journeys: a person on a phone, against the built app and the local service. */
export default defineConfig({
  testDir: 'tests',
  globalSetup: './tests/build.ts',
  fullyParallel: true,
  workers: 4,
  timeout: 30_000,
  reporter: 'list',
  use: {
    viewport: { width: 375, height: 812 },
    isMobile: true,
    hasTouch: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    trace: 'retain-on-failure',
    launchOptions: { executablePath: await chromium.executablePath() },
  },
})
