import { cpSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'vite';

/**
 * Builds the application as it is shipped, and a reference page that loads the same libraries and translations, but
 * only shows one line.
 */
export async function buildPages() {
  const folder = mkdtempSync(join(tmpdir(), 'start-pages-'));
  const application = join(folder, 'application');
  const reference = join(folder, 'reference');
  await build({
    logLevel: 'warn',
    build: {
      outDir: application,
      emptyOutDir: true,
      rolldownOptions: { input: { index: 'index.html', reference: 'bench/reference/index.html' } },
    },
  });
  cpSync(application, reference, { recursive: true });
  cpSync(join(application, 'bench/reference/index.html'), join(reference, 'index.html'));
  return { application, reference, remove: () => rmSync(folder, { recursive: true }) };
}
