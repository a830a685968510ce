import { readFile } from 'node:fs/promises';
import { extname, join } from 'node:path';
import type { Answer } from './createApi.ts';

const types: Readonly<Record<string, string>> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.mjs': 'text/javascript; charset=utf-8',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.wasm': 'application/wasm',
  '.webmanifest': 'application/manifest+json',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
};

/**
 * Returns a file of the built client, or the client's page for any path without a file, even if it contains a dot.
 * Only below "/assets/" a missing file is a 404: an outdated page must notice that its modules are gone.
 */
export async function readClientFile(folder: string, path: string): Promise<Answer> {
  const isAsset = path.startsWith('/assets/');
  const bytes = await read(folder, path);
  if (bytes !== undefined) {
    return answer(200, types[extname(path)] ?? 'application/octet-stream', isAsset, bytes);
  }
  if (isAsset) return answer(404, 'text/plain', false, Buffer.from('Not found'));
  const page = await read(folder, '/index.html');
  if (page === undefined)
    return answer(503, 'text/plain', false, Buffer.from('The client is not built yet.'));
  return answer(200, 'text/html; charset=utf-8', false, page);
}

/** File names of assets contain a hash of their content, so browsers may cache them forever. */
function answer(status: number, type: string, isHashed: boolean, bytes: Buffer): Answer {
  const lifetime = isHashed ? 'public, max-age=31536000, immutable' : 'no-cache';
  return { status, headers: { 'Content-Type': type, 'Cache-Control': lifetime }, bytes };
}

async function read(folder: string, path: string): Promise<Buffer | undefined> {
  try {
    const name = decodeURIComponent(path);
    if (name.split(/[/\\]/).includes('..')) return undefined;
    return await readFile(join(folder, name));
  } catch {
    return undefined;
  }
}
