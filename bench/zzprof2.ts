/*
 * Compares how a `tick()` spends its time on a device that was only started and on one filled with
 * 4300 entries and 150 photos. Both pages run the same build. Wrappers around encryption and
 * IndexedDB note when calls start and finish, and the medians of the gaps between these notes are
 * printed.
 */
import { mkdtempSync } from 'node:fs';
import { chromium } from 'playwright';
import { build } from 'vite';
import { startServer } from '../server/startServer.ts';
import { medianOf } from './report.ts';
const dist = mkdtempSync('/tmp/bench-');
await build({ configFile: false, logLevel: 'error', define: { __API_ORIGIN__: '""' }, build: { minify: false, outDir: dist, emptyOutDir: true, target: 'es2023', rolldownOptions: { input: 'bench/offline/index.html' } } });
const server = await startServer({ dist, forTests: true });
const b = await chromium.launch({ executablePath: '/usr/bin/chromium' });
const pages: any[] = [];
for (const n of [0, 4300]) {
  // A context of its own keeps the storage of the two devices apart.
  const context = await b.newContext();
  const p = await context.newPage(); await p.goto(server.address + '/bench/offline/index.html'); await p.waitForFunction(() => 'device' in window);
  await p.evaluate(`start('Dorfring')`);
  if (n) { await p.evaluate(`fill(${n})`); await p.evaluate('photos(150)'); }
  const s = await context.newCDPSession(p);
  await s.send('Profiler.enable'); await s.send('Profiler.setSamplingInterval', { interval: 200 });
  pages.push([p, s]);
}
// Installed after the filling, which is therefore not noted; a reload would lose the wrappers.
// `seg` empties `marks` in place, because the wrappers hold on to that same array. A key joins
// position and name: `0tx` is the gap from the start to the first note, if that is a transaction.
// Keys that turn up in a quarter of the runs or fewer are dropped, so 60 runs need more than 15.
// The gaps of a run add up to its `all`.
for (const [p] of pages) await p.evaluate(`(() => {
  const marks = []; window.marks = marks; const now = () => performance.now();
  const e = SubtleCrypto.prototype.encrypt; SubtleCrypto.prototype.encrypt = function (...x) { marks.push(['enc', now()]); const r = e.apply(this, x); r.then(() => marks.push(['encd', now()])); return r; };
  const t = IDBDatabase.prototype.transaction; IDBDatabase.prototype.transaction = function (...x) { marks.push(['tx', now()]); const r = t.apply(this, x); marks.push(['txd', now()]); r.addEventListener('complete', () => marks.push(['done', now()])); return r; };
  for (const m of ['get', 'put', 'add']) { const f = IDBObjectStore.prototype[m]; IDBObjectStore.prototype[m] = function (...x) { const r = f.apply(this, x); r.addEventListener('success', () => marks.push([m, now()])); return r; }; }
  window.seg = async (n) => { const by = {}; for (let i = 0; i < n; i++) { marks.length = 0; const s = now(); await tick(); marks.push(['end', now()]); let last = s; marks.forEach(([k, t], j) => { (by[j + k] ??= []).push(t - last); last = t; }); (by.all ??= []).push(last - s); } return Object.entries(by).filter(([, l]) => l.length > n / 4).map(([k, l]) => k + ' ' + l.sort((a, b) => a - b)[l.length >> 1].toFixed(2)).join(' '); };
})()`);
// The two pages take turns, so a slow spell of the machine doesn't fall on one alone.
for (let k = 0; k < 6; k++) for (const [p] of pages) console.log(await p.evaluate('seg(60)'));
process.exit(0);
