import react from '@vitejs/plugin-react';
import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { findChromium } from './scripts/findChromium.mjs';
import { pdfFiles } from './scripts/pdfFiles.mjs';

// *.test.ts run in Node.js, *.browser.test.ts(x) in Chromium.
export default defineConfig({
  define: { __API_ORIGIN__: '""', __MAP_ORIGIN__: '"https://maps.example"' },
  test: {
    reporters: ['default'],
    // A slow moment of the machine must not block a release. The report marks tests that needed another attempt
    // with "retry".
    retry: process.env.CI ? 1 : 0,
    // Long timeouts don't slow down tests that pass, and a busy machine may need them.
    testTimeout: 120_000,
    hookTimeout: 120_000,
    restoreMocks: true,
    unstubGlobals: true,
    expect: { poll: { timeout: 30_000 } },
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
            provider: playwright({ launchOptions: { executablePath: findChromium() } }),
            instances: [{ browser: 'chromium' }],
          },
        },
      },
    ],
  },
});
