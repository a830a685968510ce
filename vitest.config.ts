import react from '@vitejs/plugin-react';
import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { findChromium } from './scripts/findChromium.mjs';
import { pdfFiles } from './scripts/pdfFiles.mjs';

// *.test.ts run in Node.js, *.browser.test.ts(x) in a real Chromium.
export default defineConfig({
  define: { __API_ORIGIN__: '""', __MAP_ORIGIN__: '"https://maps.example"' },
  test: {
    reporters: ['default'],
    // One slow moment of the machine must not cost a release. The report marks a test that it befell with "retry".
    retry: process.env.CI ? 1 : 0,
    // Waiting costs nothing where things go well, and a busy machine may need it.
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
        // Found in the middle of a run, they would load the pages of tests anew.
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
