import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'vite';

/** The application as it is shipped, and beside it the page of one bench. */
export async function buildPage(name: string) {
  const folder = mkdtempSync(join(tmpdir(), `${name}-page-`));
  await build({
    logLevel: 'warn',
    build: {
      outDir: folder,
      emptyOutDir: true,
      rolldownOptions: { input: { index: 'index.html', [name]: `bench/${name}/index.html` } },
    },
  });
  return { folder, remove: () => rmSync(folder, { recursive: true }) };
}
