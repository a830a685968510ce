import { defineConfig } from '@playwright/test';
import { findChromium } from './scripts/findChromium.mjs';

// The roads of e2e/ run against the built client and a development server of their own (e2e/road.ts).
export default defineConfig({
  testDir: 'e2e',
  outputDir: 'test-results',
  fullyParallel: true,
  workers: 4,
  timeout: 60_000,
  forbidOnly: Boolean(process.env.CI),
  reporter: [['list'], ['json']],
  use: {
    browserName: 'chromium',
    launchOptions: { executablePath: findChromium() },
    viewport: { width: 390, height: 844 },
    locale: 'de-DE',
    trace: 'retain-on-failure',
  },
});
