/*
 * Checks the map of a demo project through requests: geocoding, KMZ export, who may set
 * coordinates, and the refusal of projects in the trash. Tests prepare their situation by changing
 * the server's records directly, then compare the answers with the map as a crew reads it.
 */
import { strFromU8, unzipSync } from 'fflate';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { GeocodeResult, MapModel } from '../../src/core/contracts/mapModel.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { type DemoSite, type Send, startDemoSite } from '../startDemoSite.ts';

let site: DemoSite;
let office: Send;
let crew: Send;
// Each test gets a fresh site, because some of them erase coordinates or put the project in the
// trash.
beforeEach(async () => {
  site = await startDemoSite();
  office = await site.signIn('office');
  crew = await site.signIn('crew1');
});
afterEach(() => site.server.close());

it('looks up addresses, moves the Muffen of a Schacht together, and reports unknown addresses', async () => {
  const { project } = site;
  const schacht = findDemoRecord(project.schachts, 'number', 'S1');
  // Without coordinates, S1 has to be looked up again. The fixed version 4 makes the number of
  // writes visible afterwards.
  Object.assign(schacht, { latitude: null, longitude: null, version: 4 });
  const missing = (await readMap()).objects.filter(({ latitude }) => latitude === null);
  // An object on the map names in coordTargetId the record that holds its coordinates. Both Muffen
  // in S1 name the same Schacht.
  const here = missing.filter(({ coordTargetId }) => coordTargetId === schacht.id);
  expect(here.map(({ label }) => label)).toEqual(['S1 · M1', 'S1 · M4']);

  const { body } = await office('POST', '/map/geocode', { overwriteExisting: false });
  const { updated, skipped, failed } = GeocodeResult.parse(body);
  expect(failed).toMatchObject([
    { label: 'S28 · M6', address: 'Flurstück 112/4', reason: 'Adresse nicht gefunden' },
    { label: 'MFG Nord', address: '', reason: 'Keine Adresse hinterlegt' },
  ]);
  const { objects, counts } = await readMap();
  // Everything that lacked coordinates was either updated or is listed as failed, and the failed
  // objects are those still missing on the map.
  expect([updated, counts.missingCoordinatesObjects]).toEqual([
    missing.length - failed.length,
    failed.length,
  ]);
  // Since updated and failed together make up the missing objects, the skipped ones are those that
  // already had coordinates.
  expect(updated + skipped + failed.length).toBe(objects.length);
  // Two Muffen were located, but their Schacht was written once: its version goes from 4 to 5, and
  // one activity is recorded.
  expect(schacht).toMatchObject({ latitude: expect.any(Number), version: 5 });
  expect(
    project.activity.filter(
      ({ action, objectId }) => action === 'SCHACHT_UPDATED' && objectId === schacht.id,
    ),
  ).toHaveLength(1);
});

it('exports all objects with coordinates, with a link to the server’s pin image', async () => {
  const { body, headers } = await crew('GET', '/export/kmz');
  expect(headers.get('Content-Type')).toBe('application/vnd.google-earth.kmz');
  const files = unzipSync(body);
  expect(Object.keys(files)).toEqual(['doc.kml']);
  const kml = strFromU8(files['doc.kml'] ?? new Uint8Array());
  const { counts } = await readMap();
  expect(kml.match(/<Placemark>/g)).toHaveLength(counts.geocodedObjects);
  // The demo text contains an ampersand and a less-than sign, which would break the XML if they
  // weren't escaped.
  expect(kml).toContain('Müller &amp; Sohn, Abstand zur Mauer &lt; 30 cm.');
  expect(kml).toContain(`<href>${site.server.address}/map-pin.png</href>`);

  // Muffen have no coordinates of their own to clear here, as they follow their Schacht. After
  // this loop no object is left to export.
  for (const place of [
    ...site.project.kvz.values(),
    ...site.project.schachts.values(),
    ...site.project.pops.values(),
  ]) {
    Object.assign(place, { latitude: null, longitude: null });
  }
  expect(await crew('GET', '/export/kmz')).toMatchObject({
    status: 409,
    body: { code: 'MAP_NO_COORDINATES' },
  });
});

it('accepts manual coordinates and geocoding only from administrators, but GPS coordinates from everybody', async () => {
  const { id, version } = findDemoRecord(site.project.kvz, 'number', 'KVz 2');
  const place = { latitude: 52.5, longitude: 13.4, version };
  // The requests differ only in their source. The same version can be sent twice because the
  // refused request doesn't raise it.
  const write = (source: string) => crew('PATCH', `/map/coordinates/Kvz/${id}`, { ...place, source });
  const forbidden = { status: 403, body: { code: 'FORBIDDEN' } };
  expect(await write('MANUAL')).toMatchObject(forbidden);
  expect(await crew('POST', '/map/geocode', { overwriteExisting: false })).toMatchObject(forbidden);
  // Neither refused request may have changed anything, so the count of objects without coordinates
  // is still that of the demo data.
  expect((await readMap()).counts.missingCoordinatesObjects).toBe(4);
  expect((await write('GPS')).status).toBe(200);
});

// The table is evaluated before a server is started, so it holds placeholders that the test
// replaces with real ids.
it.each([
  ['GET', '/map'],
  ['PATCH', '/map/coordinates/Kvz/{kvz}'],
  ['POST', '/map/geocode'],
  ['GET', '/export/kmz'],
  ['GET', '/trace/Kvz/{kvz}'],
  ['GET', '/offline/package'],
  ['GET', '/pops/{pop}/evs?page=1'],
])('refuses %s %s for a project in the trash', async (method, path) => {
  const { project } = site;
  // The project is marked as deleted directly in its record. The requests come from the office, so
  // even administrators are refused.
  project.deletedAt = site.server.store.now();
  const pop = findDemoRecord(project.pops, 'designation', 'PoP Aue').id;
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 1').id;
  const answer = await office(method, path.replace('{pop}', pop).replace('{kvz}', kvz));
  expect(answer).toMatchObject({ status: 410, body: { code: 'PROJECT_DELETED' } });
});

async function readMap(): Promise<MapModel> {
  return MapModel.parse((await crew('GET', '/map')).body);
}
