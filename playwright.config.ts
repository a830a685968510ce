import { defineConfig } from '@playwright/test';
import { findChromium } from './scripts/findChromium.mjs';

// Most end-to-end tests use the built client, each with a separate development server (e2e/fixtures.ts).
export default defineConfig({
  testDir: 'e2e',
  outputDir: 'test-results',
  fullyParallel: true,
  // Each worker also runs a browser and a server.
  workers: '50%',
  timeout: 120_000,
  // Long timeouts don't slow down tests that pass, and a busy machine may need them.
  expect: { timeout: 15_000 },
  forbidOnly: Boolean(process.env.CI),
  // A slow moment of the machine must not look like a fault. The end of the report lists tests that needed another
  // attempt.
  retries: 1,
  reporter: [['list'], ['json']],
  use: {
    browserName: 'chromium',
    launchOptions: { executablePath: findChromium() },
    viewport: { width: 390, height: 844 },
    locale: 'de-DE',
    // Storing the whole application on the device makes a test a quarter slower. Tests that need it allow service
    // workers.
    serviceWorkers: 'block',
    // Screenshots of every moment would take longer than the tests.
    trace: { mode: 'retain-on-failure', screenshots: false },
  },
});
