// A/B of builds: every given folder is a copy of the tree; interleaved
import { mkdtempSync } from 'node:fs';
import { chromium } from 'playwright';
import { build } from 'vite';
import { startServer } from '../server/startServer.ts';
import { medianOf } from './report.ts';
/**
 * Each folder gets its own build, server and page. The server's code is this tree's for all of
 * them, so only what is built into the page differs.
 */
const roots = process.argv.slice(2);
const b = await chromium.launch({ executablePath: '/usr/bin/chromium' });
const vs: any[] = [];
for (const root of roots) {
  const dist = mkdtempSync('/tmp/bench-');
  await build({ root, configFile: false, logLevel: 'error', define: { __API_ORIGIN__: '""' }, build: { outDir: dist, emptyOutDir: true, target: 'es2023', rolldownOptions: { input: root + '/bench/offline/index.html' } } });
  const server = await startServer({ dist, forTests: true });
  const c = await b.newContext();
  const p = await c.newPage(); await p.goto(server.address + '/bench/offline/index.html'); await p.waitForFunction(() => 'device' in window);
  await p.evaluate(`start('Dorfring')`); await p.evaluate('fill(2000)');
  const s = await c.newCDPSession(p); await s.send('Performance.enable', { timeDomain: 'threadTicks' });
  vs.push({ root, p, s, wall: [], cpu: [], pw: [], pc: [] });
}
/**
 * `TaskDuration` is a running total in seconds, counted as CPU time of the thread because of
 * `threadTicks`. The difference of two readings gives the milliseconds of work between them.
 */
const task = async (s: any) => (await s.send('Performance.getMetrics')).metrics.find((m: any) => m.name === 'TaskDuration').value * 1000;
// A round measures each build once, so a machine that slows down meanwhile affects them alike.
for (let i = 0; i < 25; i++) for (const v of vs) {
  // After the reload the vault has to be opened again, which happens before the clock starts.
  // `then(() => 1)` keeps the vault's own result from being sent out of the page.
  await v.p.bringToFront(); await v.p.reload(); await v.p.evaluate('device.layer.openDeviceVault().then(() => 1)');
  let t = await task(v.s); v.wall.push((await v.p.evaluate('read()'))[0]); v.cpu.push(await task(v.s) - t);
  await v.p.bringToFront(); await v.p.reload(); await v.p.evaluate('device.layer.openDeviceVault().then(() => 1)');
  t = await task(v.s); v.pw.push((await v.p.evaluate('plainRead()'))[0]); v.pc.push(await task(v.s) - t);
}
// Prints the medians of `read()` and `plainRead()` with their ratio (30 and 20 give 1.50), then
// the CPU medians and the shortest wall times.
for (const v of vs) console.log(v.root, 'wall', medianOf(v.wall).toFixed(0), medianOf(v.pw).toFixed(0), (medianOf(v.wall) / medianOf(v.pw)).toFixed(2), 'cpu', medianOf(v.cpu).toFixed(0), medianOf(v.pc).toFixed(0), 'min', Math.min(...v.wall).toFixed(0), Math.min(...v.pw).toFixed(0));
process.exit(0);
