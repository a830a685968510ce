import { defineConfig } from '@playwright/test';
import { findChromium } from './scripts/findChromium.mjs';

// The roads of e2e/ run against the built client and a development server of their own (e2e/fixtures.ts).
export default defineConfig({
  testDir: 'e2e',
  outputDir: 'test-results',
  fullyParallel: true,
  // Each has a browser and a server beside it.
  workers: '50%',
  timeout: 120_000,
  // Waiting costs nothing where things go well, and a busy machine may need it.
  expect: { timeout: 15_000 },
  forbidOnly: Boolean(process.env.CI),
  // One slow moment of the machine must not cost a release; the run's closing lines name the roads that it befell.
  retries: process.env.CI ? 1 : 0,
  reporter: [['list'], ['json']],
  use: {
    browserName: 'chromium',
    launchOptions: { executablePath: findChromium() },
    viewport: { width: 390, height: 844 },
    locale: 'de-DE',
    // To store the whole application on the device takes a road a quarter longer; those that need it allow it.
    serviceWorkers: 'block',
    // Pictures of every moment would cost more than the roads themselves.
    trace: { mode: 'retain-on-failure', screenshots: false },
  },
});
