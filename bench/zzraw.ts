/*
 * Times single IndexedDB write transactions in Chromium, first in an in-memory context and then in
 * a profile on disk. A throwaway HTTP server supplies the page, so that the databases belong to a
 * real origin. The script sent into the page prepares four databases, one empty, one with many
 * small records, one with few huge ones and one with both, then writes to them in turn and returns
 * one middle time for each database and kind of write.
 */
import { mkdtempSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import { chromium } from 'playwright';
/**
 * Port 0 lets the system choose a free port, so the address has to be read back from the server on
 * the next line.
 */
const http = createServer((q, r) => { r.setHeader('Content-Type', 'text/html'); r.end('<title>x</title>'); }).listen(0);
const url = `http://localhost:${(http.address() as any).port}/`;
for (const disk of [false, true]) {
  const b = disk ? null : await chromium.launch({ executablePath: '/usr/bin/chromium' });
  // A persistent launch returns the context itself without a separate browser, which is why b
  // stays null here and is closed with "?." below.
  const c = b ? await b.newContext() : await chromium.launchPersistentContext(mkdtempSync('/tmp/prof-'), { executablePath: '/usr/bin/chromium' });
  const p = await c.newPage(); await p.goto(url);
  // The script is a string that runs inside the page, so it can't use variables of this module.
  // Filling adds 45 × 100 = 4500 operations and 150 records of 1,860,000 characters. Each round
  // visits all databases, so a slow spell of the machine is spread over them. With 300 sorted
  // times, index 150 is the upper of the two middle values. Keys with user 'zz' sort behind those
  // with 'de…', so the two kinds of write land in different places of the key order.
  console.log(disk, await p.evaluate(`(async () => {
  const open = (name) => new Promise((r) => { const x = indexedDB.open(name, 1); x.onupgradeneeded = () => { const s = x.result.createObjectStore('records', { keyPath: 'key' }); s.createIndex('userId', 'userId'); s.createIndex('userKind', ['userId', 'kind']); x.result.createObjectStore('plain', { keyPath: 'key' }); }; x.onsuccess = () => r(x.result); });
  const [small, ops, photos] = [await open('small'), await open('ops'), await open('photos')];
  const tx = (db, store, f) => new Promise((r) => { const t = db.transaction([store], 'readwrite', { durability: 'strict' }); f(t.objectStore(store)); t.oncomplete = r; });
  const rec = (kind, user = 'de000000-0000-4000-8000-000000000002', n = 700) => ({ key: kind + '|' + user + '|' + crypto.randomUUID(), userId: user, kind, revision: 1, sequence: 1, iv: 'x'.repeat(16), cipher: 'y'.repeat(n), bytes: n });
  for (let i = 0; i < 45; i++) await tx(ops, 'records', (s) => { for (let k = 0; k < 100; k++) s.add(rec('operation')); });
  for (let i = 0; i < 150; i++) await tx(photos, 'records', (s) => s.add(rec('photo', undefined, 1860000)));
  const both = await open('both'); for (let i = 0; i < 45; i++) await tx(both, 'records', (s) => { for (let k = 0; k < 100; k++) s.add(rec('operation')); });
  for (let i = 0; i < 150; i++) await tx(both, 'records', (s) => s.add(rec('photo', undefined, 1860000)));
  const out = {}; const dbs = { small, ops, photos, both };
  const kinds = { add: (s) => s.add(rec('operation')), zz: (s) => s.add(rec('operation', 'zz')) };
  for (let i = 0; i < 300; i++) for (const [n, db] of Object.entries(dbs)) for (const [k, f] of Object.entries(kinds)) { const s = performance.now(); await tx(db, 'records', f); (out[n + ' ' + k] ??= []).push(performance.now() - s); }
  for (const k in out) { out[k].sort((x, y) => x - y); out[k] = out[k][150].toFixed(2); }
  return JSON.stringify(out);
})()`));
  await c.close(); await b?.close();
}
// The HTTP server is still listening and would keep Node running.
process.exit(0);
