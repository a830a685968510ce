import react from '@vitejs/plugin-react';
import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { findChromium } from './scripts/findChromium.mjs';
import { pdfFiles } from './scripts/pdfFiles.mjs';

// `npm test` keeps the machine so busy that tests need long timeouts. Otherwise, short ones report failures soon.
const hasLongTimeouts = process.env.LONG_TIMEOUTS !== undefined;

// *.test.ts run in Node.js, *.browser.test.ts(x) in Chromium.
export default defineConfig({
  define: { __API_ORIGIN__: '""', __MAP_ORIGIN__: '"https://maps.example"' },
  test: {
    reporters: ['default'],
    // A slow moment of the machine must not block a release. The report marks tests that needed another attempt
    // with "retry".
    retry: process.env.CI ? 1 : 0,
    testTimeout: hasLongTimeouts ? 120_000 : 15_000,
    hookTimeout: hasLongTimeouts ? 120_000 : 15_000,
    restoreMocks: true,
    unstubGlobals: true,
    expect: { poll: { timeout: hasLongTimeouts ? 30_000 : 5_000 } },
    projects: [
      {
        extends: true,
        test: {
          name: 'node',
          environment: 'node',
          isolate: false,
          setupFiles: ['./scripts/setupNodeTests.mjs'],
          include: ['{src,server,scripts}/**/*.test.ts'],
          exclude: ['**/*.browser.test.ts'],
        },
      },
      {
        extends: true,
        plugins: [react(), pdfFiles()],
        // Vite would reload the test pages if it only found these packages during a run.
        optimizeDeps: { include: ['react-router/dom', 'pdfjs-dist/legacy/build/pdf.worker.min.mjs'] },
        test: {
          name: 'browser',
          include: ['src/**/*.browser.test.{ts,tsx}'],
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({
              launchOptions: { executablePath: findChromium() },
              // Without this, expectations about elements also wait until the end of the test.
              ...(!hasLongTimeouts && { actionTimeout: 5_000 }),
            }),
            instances: [{ browser: 'chromium' }],
          },
        },
      },
    ],
  },
});
