/*
 * Measures `read()` against `plainRead()` on the filled offline bench page, 20 times each in turn
 * and after a fresh load, and prints both medians, their ratio and the shortest times.
 */
import { mkdtempSync } from 'node:fs';
import { chromium } from 'playwright';
import { build } from 'vite';
import { startServer } from '../server/startServer.ts';
import { medianOf } from './report.ts';
const dist = mkdtempSync('/tmp/bench-');
await build({ configFile: false, logLevel: 'error', define: { __API_ORIGIN__: '""' }, build: { outDir: dist, emptyOutDir: true, target: 'es2023', rolldownOptions: { input: 'bench/offline/index.html' } } });
const server = await startServer({ dist, forTests: true });
const disk = process.argv[2] === 'disk';
/**
 * With `disk` as argument the browser gets a persistent profile in a folder, so its storage goes
 * to disk. A context from `newContext` keeps it in memory.
 */
const b = disk ? null : await chromium.launch({ executablePath: '/usr/bin/chromium' });
const c = b ? await b.newContext() : await chromium.launchPersistentContext(mkdtempSync('/tmp/prof-'), { executablePath: '/usr/bin/chromium' });
const p = await c.newPage(); await p.goto(server.address + '/bench/offline/index.html'); await p.waitForFunction(() => 'device' in window);
await p.evaluate(`start('Dorfring')`); await p.evaluate('fill(2000)');
const ours = [], plain = [];
for (let i = 0; i < 20; i++) {
  await p.reload(); await p.evaluate('device.layer.openDeviceVault().then(() => 1)'); ours.push((await p.evaluate('read()') as any)[0]);
  await p.reload(); await p.evaluate('device.layer.openDeviceVault().then(() => 1)'); plain.push((await p.evaluate('plainRead()') as any)[0]);
}
console.log(medianOf(ours).toFixed(1), medianOf(plain).toFixed(1), (medianOf(ours) / medianOf(plain)).toFixed(2), Math.min(...ours), Math.min(...plain));
// The server and the browser are still open and would keep the process running.
process.exit(0);
