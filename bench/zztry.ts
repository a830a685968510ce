/*
 * Builds the offline bench page and compares, in memory and on disk, how fast it writes and reads
 * with little and with much stored data. Both pages share one browser context but come from
 * different servers. The small page is measured first, then the big one is filled, read after
 * reloads and given photos, and at the end both write in turn. The order matters, because each
 * step works on what the earlier ones stored.
 */
import { mkdtempSync } from 'node:fs';
import { chromium } from 'playwright';
import { build } from 'vite';
import { startServer } from '../server/startServer.ts';
import { medianOf } from './report.ts';
const dist = mkdtempSync('/tmp/bench-');
await build({ configFile: false, logLevel: 'error', define: { __API_ORIGIN__: '""' }, build: { outDir: dist, emptyOutDir: true, target: 'es2023', rolldownOptions: { input: 'bench/offline/index.html' } } });
/**
 * Browser storage is kept per origin. Two servers have two addresses, so the small and the big
 * page don't see each other's data.
 */
const servers = [await startServer({ dist, forTests: true }), await startServer({ dist, forTests: true })];
for (const onDisk of [false, true]) {
  const b = onDisk ? undefined : await chromium.launch({ executablePath: '/usr/bin/chromium' });
  const context = b ? await b.newContext() : await chromium.launchPersistentContext(mkdtempSync('/tmp/prof-'), { executablePath: '/usr/bin/chromium' });
  // Passes on the page's console and errors, then waits until its script has put `device` on
  // window, because the later calls rely on the page's globals.
  const open = async (i: number) => { const p = await context.newPage(); p.on('console', (m) => console.log(m.text())); p.on('pageerror', (m) => console.log(m)); await p.goto(servers[i]!.address + '/bench/offline/index.html'); await p.waitForFunction(() => 'device' in window); return p; };
  const run = (p: any, e: string) => p.evaluate(e) as Promise<any>;
  const small = await open(0);
  console.log(onDisk, await run(small, `start('Dorfring')`));
  // The result is dropped, so these first writes don't count in the figures below.
  await run(small, 'write(60)');
  for (let i = 0; i < 4; i++) { const [a, c] = await run(small, 'write(100)'); console.log('write', medianOf(a).toFixed(2), medianOf(c).toFixed(2), (medianOf(a) / medianOf(c)).toFixed(2)); }
  const big = await open(1);
  await run(big, `start('Dorfring')`);
  let t = Date.now();
  console.log(await run(big, 'fill(2000)'), Date.now() - t);
  for (let i = 0; i < 4; i++) {
    // The reload throws away what the page held in memory, so f comes from a fresh page and g from
    // the same one. `.then(() => 1)` gives evaluate a plain value to send back instead of whatever
    // the vault call resolves to.
    await big.reload(); await run(big, 'device.layer.openDeviceVault().then(() => 1)'); const [f, g, n] = await run(big, 'read()');
    await big.reload(); await run(big, 'device.layer.openDeviceVault().then(() => 1)'); const [p, m] = await run(big, 'plainRead()');
    // Runs without a reload in between, so it can be set against the first plain read.
    const [p2] = await run(big, 'plainRead()');
    console.log('read', f.toFixed(1), 'again', g.toFixed(2), 'plain', p.toFixed(1), 'second', p2.toFixed(1), n, m, (f / p).toFixed(2));
  }
  await run(big, `start('Dorfring')`);
  t = Date.now(); await run(big, 'fill(2350)'); console.log(await run(big, 'photos(150)'), Date.now() - t);
  // Small and big alternate within each round, so a drift of the machine touches both.
  for (let i = 0; i < 6; i++) { const [a, c] = await run(small, 'write(40)'); const [d, e] = await run(big, 'write(40)'); console.log('small', medianOf(a).toFixed(2), medianOf(c).toFixed(2), 'big', medianOf(d).toFixed(2), medianOf(e).toFixed(2)); }
  await context.close(); await b?.close();
}
process.exit(0);
