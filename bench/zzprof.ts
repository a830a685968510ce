/*
 * Shows which functions take the time of `read()` and `plainRead()`: it builds the offline bench
 * page, fills its device, profiles 12 runs of each and prints the average time and the 40
 * functions that took longest themselves.
 */
import { mkdtempSync } from 'node:fs';
import { chromium } from 'playwright';
import { build } from 'vite';
import { startServer } from '../server/startServer.ts';
const dist = mkdtempSync('/tmp/bench-');
// Without minifying, the profile shows the functions under their own names.
await build({ configFile: false, logLevel: 'error', define: { __API_ORIGIN__: '""' }, build: { minify: false, outDir: dist, emptyOutDir: true, target: 'es2023', rolldownOptions: { input: 'bench/offline/index.html' } } });
const server = await startServer({ dist, forTests: true });
const b = await chromium.launch({ executablePath: '/usr/bin/chromium' });
const context = await b.newContext();
const p = await context.newPage(); await p.goto(server.address + '/bench/offline/index.html'); await p.waitForFunction(() => 'device' in window);
const run = (e: string) => p.evaluate(e) as Promise<any>;
await run(`start('Dorfring')`);
await run('fill(2000)');
const s = await context.newCDPSession(p);
await s.send('Profiler.enable'); await s.send('Profiler.setSamplingInterval', { interval: 200 });
for (const what of ['read()', 'plainRead()']) {
  const self = new Map<string, number>(); let all = 0;
  for (let i = 0; i < 12; i++) {
    // The vault is opened before the profiler starts, so that work stays out of the profile.
    await p.reload(); await run('device.layer.openDeviceVault().then(() => 1)');
    await s.send('Profiler.start'); const r = await run(what); const { profile } = await s.send('Profiler.stop');
    all += r[0];
    const byId = new Map(profile.nodes.map((n) => [n.id, n]));
    // Charges the time of a sample to the function on top of the stack. The deltas are
    // microseconds, so dividing by 12000 gives milliseconds averaged over the 12 runs: 2400 adds
    // 0.2.
    profile.samples!.forEach((id, k) => { const n = byId.get(id)!; const f = `${n.callFrame.functionName || 'anon'}:${n.callFrame.lineNumber}`; self.set(f, (self.get(f) ?? 0) + profile.timeDeltas![k]! / 12000); });
  }
  console.log(what, (all / 12).toFixed(1)); for (const [f, t] of [...self].sort((a, b) => b[1] - a[1]).slice(0, 40)) console.log('  ', t.toFixed(1), f);
}
process.exit(0);
