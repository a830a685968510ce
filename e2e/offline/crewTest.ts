import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { test as base, expect } from '@playwright/test';
import { build } from 'vite';
import { startSite } from '../fixtures.ts';
import { type Crew, createCrew } from './createCrew.ts';
import { findBookErrors } from './findBookErrors.ts';

export { expect };

/**
 * Base for tests of the offline layer in a real browser: its developer page runs without the rest of the
 * application, against a separate server. After each test, no operation may be missing, duplicated or stored under
 * another user.
 */
export const test = base.extend<{ crew: Crew }, { pages: string }>({
  pages: [
    // biome-ignore lint/correctness/noEmptyPattern: Playwright reads from the pattern which fixtures are needed.
    async ({}, use) => {
      const folder = mkdtempSync(join(tmpdir(), 'offline-'));
      await build({
        configFile: false,
        logLevel: 'error',
        define: { __API_ORIGIN__: '""' },
        build: { outDir: folder, target: 'es2023', rolldownOptions: { input: 'dev/offline.html' } },
      });
      await use(folder);
      rmSync(folder, { recursive: true });
    },
    { scope: 'worker' },
  ],
  crew: async ({ browser, pages }, use) => {
    const server = await startSite(pages);
    const context = await browser.newContext({ baseURL: server.address });
    // Without any route left, Playwright would stop intercepting, so that requests that a test holds back would
    // continue.
    await context.route('**/never-asked-for', (route) => route.abort());
    const crew = createCrew(server, context);
    await use(crew);
    server.testControls.calm();
    await context.unrouteAll({ behavior: 'ignoreErrors' });
    expect(await findBookErrors([crew])).toEqual([]);
    await context.close();
    await server.close();
  },
});
