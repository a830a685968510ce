/*
 * Checks how photos are listed, filtered and offered scopes when a crew member asks for them. The
 * demo site starts anew before each test, and expected numbers are derived from its records where
 * possible.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { findDemoRecord } from '../findDemoRecord.ts';
import { type DemoSite, type Send, startDemoSite } from '../startDemoSite.ts';

let site: DemoSite;
let crew: Send;
beforeEach(async () => {
  site = await startDemoSite();
  crew = await site.signIn('crew1');
});
afterEach(() => site.server.close());

it('lists the photos of an object by page and by scope', async () => {
  const kvz = findDemoRecord(site.project.kvz, 'number', 'KVz 1');
  const list = `/work-photos/list/Kvz/${kvz.id}`;
  const [first, second] = [await crew('GET', `${list}?page=1`), await crew('GET', `${list}?page=2`)];
  // Removed photos aren't excluded here, so this matches the server's total only while the demo
  // has none at this KVz.
  const total = [...site.project.photos.values()].filter(({ objectId }) => objectId === kvz.id).length;
  // With 20 photos, for example, the second page would hold min(12, 20 - 12) = 8.
  expect([first.body.items.length, second.body.items.length]).toEqual([12, Math.min(12, total - 12)]);
  expect(second.body.total).toBe(total);

  const { scopes } = (await crew('GET', `/work-photos/context/Kvz/${kvz.id}`)).body;
  expect(scopes).toHaveLength(1 + kvz.checklist.length);
  const [, { scope }] = scopes;
  // Reversing the members changes the JSON text but not the scope, so a filter that compared plain
  // text would find nothing.
  const otherOrder = Object.fromEntries(Object.entries(scope).reverse());
  const filtered = await crew('GET', `${list}?scope=${encodeURIComponent(JSON.stringify(otherOrder))}`);
  expect(filtered.body).toMatchObject({ total: 2, items: [{ scope }, { scope }] });
  // `%7B` is a lone opening brace, which isn't valid JSON.
  expect((await crew('GET', `${list}?scope=%7B`)).status).toBe(400);
});

it('offers the splices of a Muffe as scopes for photos', async () => {
  const muffe = findDemoRecord(site.project.muffen, 'designation', 'M1');
  const context = await crew('GET', `/work-photos/context/Muffe/${muffe.id}`);
  expect(context.body).toMatchObject({ label: 'S1 · M1', hasMoreAssignments: false });
  expect(context.body.scopes.at(-1).caption).toBe('HK 1 Bahnhofstraße HK-Bd 6 → VK 4 Wiesenweg HK-Bd 1');
});
