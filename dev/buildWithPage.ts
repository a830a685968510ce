import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'vite';

/** Builds the application as it is shipped, together with a page that isn't shipped. */
export async function buildWithPage(page: string) {
  const folder = mkdtempSync(join(tmpdir(), 'with-page-'));
  await build({
    logLevel: 'warn',
    build: { outDir: folder, emptyOutDir: true, rolldownOptions: { input: { index: 'index.html', page } } },
  });
  return { folder, remove: () => rmSync(folder, { recursive: true }) };
}
