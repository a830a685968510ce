import { chooseShellAnswer } from './chooseShellAnswer.ts';

// Inserted by the build: a hash and the paths of the files that the same build has produced.
declare const __SHELL_VERSION__: string;
declare const __SHELL_PATHS__: readonly string[];

// The project's TypeScript settings are for pages, so they lack the types of a service worker's events.
interface WorkerEvent extends Event {
  waitUntil(work: Promise<unknown>): void;
}
interface WorkerFetchEvent extends WorkerEvent {
  readonly request: Request;
  respondWith(answer: Promise<Response>): void;
}
interface ServiceWorkerScope {
  readonly location: Location;
  readonly clients: { claim(): Promise<void> };
  addEventListener(type: 'install' | 'activate' | 'message', listener: (event: WorkerEvent) => void): void;
  addEventListener(type: 'fetch', listener: (event: WorkerFetchEvent) => void): void;
}
const worker = globalThis as unknown as ServiceWorkerScope;

const cachePrefix = 'nrv-shell-';
const cacheName = cachePrefix + __SHELL_VERSION__;
const shellPaths: ReadonlySet<string> = new Set(__SHELL_PATHS__);
const pagePath = '/index.html';
const pageMark = '<title>Duderedi Zuziv</title>';
const timeoutMs = 4000;

worker.addEventListener('install', (event) => event.waitUntil(storeShell()));
worker.addEventListener('activate', (event) =>
  event.waitUntil(Promise.all([dropOlderShells(), worker.clients.claim()])),
);
worker.addEventListener('message', (event) => event.waitUntil(worker.clients.claim()));
worker.addEventListener('fetch', (event) => {
  const { request } = event;
  const answer = chooseShellAnswer(request, worker.location.origin, shellPaths);
  if (answer === 'page') event.respondWith(answerPage(request));
  if (answer === 'stored file') event.respondWith(answerFile(request));
});

async function storeShell(): Promise<void> {
  const downloads = __SHELL_PATHS__.map(async (path) => [path, await download(path)] as const);
  // Even if one download fails, the others finish, so that the next attempt finds them in the browser's HTTP cache.
  await Promise.allSettled(downloads);
  const files = await Promise.all(downloads);
  const cache = await caches.open(cacheName);
  await Promise.all(files.map(([path, file]) => cache.put(path, file)));
}

/** Throws if the answer isn't the application's own file, but an error or a login page. */
async function download(path: string): Promise<Response> {
  // Files below /assets/ get a new name when their content changes. All others might be stale in the browser's HTTP
  // cache.
  const response = await fetch(path, { cache: path.startsWith('/assets/') ? 'default' : 'reload' });
  const file = await keepOwnPage(response);
  if (!file?.ok) throw new Error(`Cannot download ${path}`);
  // Some web servers redirect "/index.html" to "/". Browsers refuse to open a redirected response, but not its copy.
  return new Response(await file.blob(), file);
}

async function dropOlderShells(): Promise<void> {
  const names = await caches.keys();
  const older = names.filter((name) => name.startsWith(cachePrefix) && name !== cacheName);
  await Promise.all(older.map((name) => caches.delete(name)));
}

/**
 * Answers with the network's page. Falls back to the stored page if the answer is late or isn't the application's
 * own, such as a gateway's error or a hotspot's login page.
 */
async function answerPage(request: Request): Promise<Response> {
  const network = fetch(request);
  const usable = network.then(keepOwnPage).catch(() => undefined);
  const answer = await Promise.race([usable, wait(timeoutMs)]);
  return answer ?? (await readStored(pagePath)) ?? network;
}

async function keepOwnPage(response: Response): Promise<Response | undefined> {
  if (response.status >= 500) return undefined;
  if (!response.headers.get('Content-Type')?.includes('text/html')) return response;
  const text = await response.clone().text();
  return text.includes(pageMark) ? response : undefined;
}

async function answerFile(request: Request): Promise<Response> {
  return (await readStored(new URL(request.url).pathname)) ?? fetch(request);
}

async function readStored(path: string): Promise<Response | undefined> {
  const cache = await caches.open(cacheName);
  return cache.match(path);
}

function wait(milliseconds: number): Promise<undefined> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds, undefined));
}
