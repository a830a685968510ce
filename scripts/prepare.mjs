/*
 * Brings the project folder into a state in which the server and the tests can run: packages
 * installed, client built, Chromium found. Installing and building leave a stamp, a small file
 * under `node_modules` that describes their inputs, and are skipped while a new description equals
 * the stamp. Importing this module already changes the working directory to the project folder,
 * and the relative paths below depend on that.
 */
import { execFileSync, spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { findChromium } from './findChromium.mjs';

export const projectFolder = fileURLToPath(new URL('..', import.meta.url));
process.chdir(projectFolder);

/** Installs the packages unless they already match the lock file. */
export function ensurePackages() {
  const wanted = hashOf(['package-lock.json']);
  if (existsSync('node_modules') && readStamp('packages') === wanted) return;
  run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error']);
  // Reached only after a successful install, since `run` ends the process on a failure. `npm ci`
  // empties `node_modules`, including the stamp of the build, so a new install also leads to a new
  // build.
  writeStamp('packages', wanted);
}

/** Builds the client unless dist/ was built from the same files and settings. */
export function ensureBuild() {
  if (existsSync('dist/index.html') && readStamp('build') === describeBuild()) return;
  buildClient('--logLevel', 'warn');
}

export function buildClient(...options) {
  // Taken before the build: if a source file is edited meanwhile, the stamp doesn't match the new
  // files, and the next `ensureBuild` builds again.
  const built = describeBuild();
  run('npx', ['vite', 'build', ...options]);
  writeStamp('build', built);
}

function describeBuild() {
  return `${process.env.API_ORIGIN} ${process.env.MAP_ORIGIN} ${hashOf(['src', 'public', 'index.html', 'vite.config.ts', 'scripts/applicationShell.mjs', 'scripts/pdfFiles.mjs', 'package-lock.json'])}`;
}

/** Installs Debian's headless Chromium where possible. Otherwise any installed Chromium will do. */
export function ensureChromium() {
  if (process.env.CHROMIUM_PATH || findChromium()?.endsWith('headless-shell')) return;
  // Windows has no `getuid`, hence the optional call. `spawnSync` doesn't throw if `apt-get`
  // fails, so the search for Chromium below decides whether the installation worked.
  if (process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')) {
    const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
    const install = ['install', '-y', '-qq', 'chromium-headless-shell', 'fonts-noto-core'];
    for (const step of [['update', '-qq'], install]) {
      spawnSync('apt-get', step, { env, stdio: 'ignore' });
    }
  }
  if (findChromium()) return;
  console.error('The tests need Chromium: install it, or set CHROMIUM_PATH to its executable.');
  process.exit(1);
}

function run(command, args, options = {}) {
  try {
    execFileSync(command, args, { stdio: 'inherit', ...options });
  } catch {
    console.error(`Failed: ${command} ${args.join(' ')}`);
    process.exit(1);
  }
}

function hashOf(paths) {
  const hash = createHash('sha256');
  // The path is hashed along with the content, so renaming a file changes the result too.
  for (const path of paths.flatMap(filesBelow)) hash.update(path).update(readFileSync(path));
  return hash.digest('hex');
}

function filesBelow(path) {
  if (!existsSync(path)) return [];
  if (!statSync(path).isDirectory()) return [path];
  // Sorted, so that the hash doesn't depend on the order in which the file system lists the names.
  return readdirSync(path)
    .sort()
    .flatMap((name) => filesBelow(join(path, name)));
}

function readStamp(name) {
  return existsSync(`node_modules/.stamps/${name}`)
    ? readFileSync(`node_modules/.stamps/${name}`, 'utf8')
    : '';
}

function writeStamp(name, value) {
  mkdirSync('node_modules/.stamps', { recursive: true });
  writeFileSync(`node_modules/.stamps/${name}`, value);
}
