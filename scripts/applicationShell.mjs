import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { build } from 'vite';

const workerFolder = 'src/app/service-worker';
const filesBesideAssets = [
  '/favicon.svg',
  '/icon-192.png',
  '/icon-512.png',
  '/index.html',
  '/manifest.webmanifest',
];
// The PDF viewer isn't needed without a network, since plans are read from the server. Its files are only renamed
// when the library changes, so that pages of an older build still find them.
const isForDocuments = (name) => name.startsWith('pdf-') || name.startsWith('pdfWorker-');
// Only used in the Android shell, which ships its own copy of all files.
const isForAndroid = (name) => name.startsWith('AndroidUpdateDialog-');
// The order in which the page preloads its scripts: those that the main module needs first come first.
const preloadOrder = ['reads', 'localization', 'query', 'validation', 'translations', 'framework'];

// Requests the session and opens the device's database while the page's other scripts are still loading.
const firstScript = 'src/app/startup/beginReads.ts';

/**
 * Lists the built files that a start without a network needs, and builds the service worker that caches exactly
 * these.
 */
export function applicationShell() {
  let outDir = 'dist';
  return {
    name: 'application-shell',
    apply: 'build',
    configResolved(config) {
      outDir = config.build.outDir;
    },
    buildStart() {
      this.emitFile({ type: 'chunk', id: firstScript, name: 'beginReads' });
    },
    transformIndexHtml: {
      order: 'post',
      handler: (html, { path, bundle }) =>
        sortPreloads(path === '/index.html' ? addFirstScript(html, bundle) : html),
    },
    async closeBundle() {
      if (existsSync(join(outDir, 'index.html'))) await writeShell(outDir);
    },
  };
}

async function writeShell(outDir) {
  const assets = readdirSync(join(outDir, 'assets'))
    .filter((name) => !isForDocuments(name) && !isForAndroid(name))
    .map((name) => `/assets/${name}`);
  const paths = [...assets, ...filesBesideAssets].sort();
  const version = hashOf([...filesOf(workerFolder), ...filesOf(outDir, paths)]);
  writeFileSync(join(outDir, 'offline-shell-manifest.json'), JSON.stringify({ version, assets: paths }));
  await build({
    configFile: false,
    logLevel: 'warn',
    publicDir: false,
    define: { __SHELL_VERSION__: JSON.stringify(version), __SHELL_PATHS__: JSON.stringify(paths) },
    build: {
      outDir,
      emptyOutDir: false,
      target: 'es2022',
      rolldownOptions: {
        input: join(workerFolder, 'serviceWorker.ts'),
        output: { format: 'iife', entryFileNames: 'sw.js' },
      },
    },
  });
}

function filesOf(folder, paths = readdirSync(folder).sort()) {
  return paths.map((path) => [path, readFileSync(join(folder, path))]);
}

function hashOf(files) {
  const hash = createHash('sha256');
  for (const [path, content] of files) hash.update(path).update(content);
  return hash.digest('hex').slice(0, 20);
}

function addFirstScript(html, bundle) {
  const chunk = Object.values(bundle).find(({ moduleIds }) =>
    moduleIds?.some((id) => id.endsWith(firstScript)),
  );
  return html.replace(
    '<script type="module"',
    `<script type="module" async crossorigin src="/${chunk.fileName}"></script>\n    $&`,
  );
}

function sortPreloads(html) {
  const pattern = /\s*<link rel="modulepreload"[^>]*>/g;
  const links = html.match(pattern) ?? [];
  const rank = (link) => (preloadOrder.findIndex((name) => link.includes(`/${name}-`)) + 100) % 100;
  const sorted = links.toSorted((a, b) => rank(a) - rank(b));
  return html.replace(pattern, () => sorted.shift() ?? '');
}
