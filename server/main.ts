import { rmSync } from 'node:fs';
import { demoPassword } from './demo/demoPassword.ts';
import { startServer } from './startServer.ts';

const dataFile = '.data/records.json';
const port = Number(process.env.PORT ?? 4173);
if (process.argv.includes('--fresh')) rmSync(dataFile, { force: true });

const vite = process.argv.includes('--dev') ? await startVite() : undefined;
const server = await startServer({ port, dataFile, answerPage: vite?.middlewares }).catch((error) => {
  console.error(error.code === 'EADDRINUSE' ? `Port ${port} is taken. PORT names another one.` : error);
  process.exit(1);
});
console.log(`
  ${server.address}

  office     office: plans, corrects, administrates (German)
  crew1      crew, language of the browser
  crew2      crew, Russian
  newcomer   crew with a temporary password
  other      crew of another company
  Password of all: ${demoPassword}
`);

for (const signal of ['SIGINT', 'SIGTERM']) {
  process.once(signal, async () => {
    await vite?.close();
    await server.close();
    process.exit(0);
  });
}

/** The client's sources with live reload, in place of the built client. */
async function startVite() {
  const { createServer } = await import('vite');
  return createServer({ appType: 'spa', server: { middlewareMode: true, hmr: { port: port + 1 } } });
}
