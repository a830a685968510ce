/*
 * Compares three ways of writing the same kind of item in the offline bench page, in memory and on
 * disk. The page is built and served once, and for each kind of storage three rounds run in the
 * same page, so later rounds meet the data of earlier ones. Each round prints one middle time per
 * way.
 */
import { mkdtempSync } from 'node:fs';
import { chromium } from 'playwright';
import { build } from 'vite';
import { startServer } from '../server/startServer.ts';
const dist = mkdtempSync('/tmp/bench-');
await build({ configFile: false, logLevel: 'error', define: { __API_ORIGIN__: '""' }, build: { minify: false, outDir: dist, emptyOutDir: true, target: 'es2023', rolldownOptions: { input: 'bench/offline/index.html' } } });
const server = await startServer({ dist, forTests: true });
for (const disk of [false, true]) {
  const b = disk ? null : await chromium.launch({ executablePath: '/usr/bin/chromium' });
  const c = b ? await b.newContext() : await chromium.launchPersistentContext(mkdtempSync('/tmp/prof-'), { executablePath: '/usr/bin/chromium' });
  const p = await c.newPage(); await p.goto(server.address + '/bench/offline/index.html'); await p.waitForFunction(() => 'device' in window);
  await p.evaluate(`start('Dorfring')`);
  // All three ways take turns within one pass. The second writes the item that tick() returned,
  // the third a copy with a new operationId and a number from 5000 to 5199, which starts again in
  // each round. Of 200 sorted times, index 100 is printed.
  for (let i = 0; i < 3; i++) console.log(disk, await p.evaluate(`(async () => {
    const all = { ours: [], reading: [], counting: [] };
    for (let i = 0; i < 200; i++) {
      let s = performance.now(); const item = await tick(); all.ours.push(performance.now() - s);
      s = performance.now(); await writePlainly(plain, device.layer.requireVault(), item); all.reading.push(performance.now() - s);
      const x = { ...item, wire: { ...item.wire, operationId: crypto.randomUUID() } };
      s = performance.now(); await writePlainly(plain, device.layer.requireVault(), x, 5000 + i); all.counting.push(performance.now() - s);
    }
    return Object.entries(all).map(([k, l]) => k + ' ' + l.sort((a, b) => a - b)[100].toFixed(2)).join(' ');
  })()`));
  await c.close(); await b?.close();
}
process.exit(0);
