/*
 * Starts the server from the command line, prints its address and the demo accounts, and closes
 * the store when the process is told to stop. `--fresh` discards the saved records first, and
 * `--dev` serves the client's sources through Vite.
 */
import { rmSync } from 'node:fs';
import type { Server } from 'node:http';
import { demoPassword } from './demo/demoPassword.ts';
import { startServer } from './startServer.ts';

const dataFile = '.data/records.json';
const port = Number(process.env.PORT ?? 4173);
const isDev = process.argv.includes('--dev');
// Must happen before `startServer` is given the file. `force` keeps a missing file from being an
// error.
if (process.argv.includes('--fresh')) rmSync(dataFile, { force: true });

const server = await startServer({
  port,
  dataFile,
  apiOrigin: process.env.API_ORIGIN,
  ...(isDev && { createPages: serveSources }),
}).catch((error) => {
  console.error(error.code === 'EADDRINUSE' ? `Port ${port} is taken; PORT names another one.` : error);
  process.exit(1);
});
console.log(`
  ${server.address}

  office     plans, corrects and administrates, in German
  crew1      works in the field, in the browser's language
  crew2      works in the field, in Russian
  newcomer   must change a temporary password first
  other      works for another company
  Password of all: ${demoPassword}
`);

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => {
    // Comes first because `process.exit` ends the process without waiting for pending work.
    server.store.close();
    process.exit(0);
  });
}

/** Serves the client's sources, with live reload on the same port. */
async function serveSources(http: Server) {
  // Imported here so that Vite is loaded only with `--dev`.
  const { createServer } = await import('vite');
  const vite = await createServer({
    appType: 'spa',
    server: { middlewareMode: true, hmr: { server: http } },
  });
  return vite.middlewares;
}
