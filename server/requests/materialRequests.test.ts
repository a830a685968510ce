/*
 * Checks the company's stock of drums and cassettes: how cable markers turn into used metres, who
 * may change a drum, and what remains after a removal. Tests change the server's records directly
 * where the setup matters and send requests where the behaviour does. Nearly every result is read
 * back from the materials summary.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { CableDrum, MaterialsSummary } from '../../src/core/contracts/materials.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import type { CableRecord } from '../records/network.ts';
import type { CompanyRecord, DrumRecord } from '../records/people.ts';
import type { ProjectRecord } from '../records/project.ts';
import { type StartedServer, startServer } from '../startServer.ts';
import { TestClient } from '../TestClient.ts';

let server: StartedServer;
let office: TestClient;
let crew: TestClient;
let company: CompanyRecord;
let project: ProjectRecord;
// The tests alter stock and cables, so each starts its own server. The project and company are
// that server's own records, not copies from an answer, so a change to them shows in the next
// request.
beforeEach(async () => {
  server = await startServer({ forTests: true });
  office = await TestClient.signedIn(server.address, 'office');
  crew = await TestClient.signedIn(server.address, 'crew1');
  project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
  company = found(server.store.records.companies.get(project.companyId));
});
afterEach(() => server.close());

it('subtracts the cable lengths of all projects from a drum, to the centimetre', async () => {
  const drum = drumNamed('DR-144-01');
  // The first cable uses 0.1 m and the second 0.2 m, although its markers run downwards. In
  // floating point, 10.2 - 10 is slightly less than 0.2, so the exact 0.3 below requires rounding.
  lay('VK 2 Lindenallee', drum, [0, 0.1]);
  lay('VK 4 Wiesenweg', drum, [10.2, 10]);
  expect(await drumInStock(drum)).toMatchObject({ usedMeters: 0.3, remainingMeters: 299.7 });
  server.testControls.trashProject(project.id);
  // Putting the project in the trash doesn't bring the cable back onto the drum, so both usages
  // still count.
  expect(await drumInStock(drum)).toMatchObject({ usedMeters: 0.3, usages: [{}, {}] });
});

// The rows surround the limit: with 150 m left the stock is low, with 150.5 m it isn't. Using
// 300.5 m of 300 m gives -0.5, so the remainder isn't cut off at zero.
it.each([
  [150.5, { remainingMeters: 149.5, isLowStock: true, isOverdrawn: false }],
  [150, { remainingMeters: 150, isLowStock: true, isOverdrawn: false }],
  [149.5, { remainingMeters: 150.5, isLowStock: false, isOverdrawn: false }],
  [300.5, { remainingMeters: -0.5, isOverdrawn: true }],
])('reports the stock of a drum with 300 m after %d m were used', async (meters, expected) => {
  const drum = drumNamed('DR-144-01');
  lay('VK 2 Lindenallee', drum, [0, meters]);
  expect(await drumInStock(drum)).toMatchObject(expected);
});

it('counts no length while one of the markers is reported as faulty', async () => {
  const drum = drumNamed('DR-144-01');
  // Marker B keeps its value 20 in the record. The report of a fault alone makes the answer show
  // null and 0 m, leaving the full 300 m.
  lay('VK 2 Lindenallee', drum, [0, 20]).ends[1].markerIssue = 'Nicht lesbar';
  expect(await drumInStock(drum)).toMatchObject({
    remainingMeters: 300,
    usages: [{ markerA: 0, markerB: null, meters: 0 }],
  });
});

it('counts only active drums as stock', async () => {
  const stockOf144 = async () =>
    (await readStock()).byRezizCount.find(({ rezizCount }) => rezizCount === 144);
  expect(await stockOf144()).toMatchObject({ activeDrumCount: 3, remainingMeters: 1300 });
  await changeStatus(crew, drumNamed('DR-144-01'), 'EMPTY');
  // The emptied drum takes its 300 m with it, so 1300 m become 1000 m and three drums become two.
  expect(await stockOf144()).toMatchObject({ activeDrumCount: 2, remainingMeters: 1000 });
});

it('marks what one project has used, and still lists what others have used', async () => {
  const stranger = findDemoRecord(server.store.records.projects, 'name', 'Leuchtturmweg');
  const read = async (projectId: string) => {
    const usages = (await readStock(`?projectId=${projectId}`)).drums.flatMap((drum) => drum.usages);
    return { total: usages.length, marked: usages.filter((usage) => usage.inFilteredProject) };
  };
  const { total, marked } = await read(project.id);
  // Comparing sets proves two things: the marked usages all belong to this project, and there is
  // at least one, since an empty set would fail.
  expect(new Set(marked.map(({ projectName }) => projectName))).toEqual(new Set(['Auenviertel']));
  // Without usages from other projects, the test couldn't show that those stay in the list.
  expect(marked.length).toBeLessThan(total);
  // A project without usages here and an id that doesn't exist get the same result: the full list
  // with nothing marked.
  for (const id of [stranger.id, 'unknown']) expect(await read(id)).toEqual({ total, marked: [] });
});

it('lets everybody change the status of a drum, but only the office return one', async () => {
  const drum = drumNamed('DR-96-01');
  // The order matters, as each step starts from the status the previous one left. The last step
  // shows that a crew may reactivate a drum that the office has returned.
  const steps = [
    [crew, 'EMPTY', 200],
    [crew, 'ACTIVE', 200],
    [crew, 'RETURNED', 403],
    [office, 'RETURNED', 200],
    [crew, 'ACTIVE', 200],
  ] as const;
  for (const [client, status, expected] of steps) {
    // The drum is the server's own record, so its version is current in every step, including the
    // one after the refusal.
    expect(await changeStatus(client, drum, status)).toMatchObject({ status: expected });
  }
  // The office may set this status, so the outdated version is the sole reason for the refusal.
  // The drum then keeps its last status.
  expect(await changeStatus(office, drum, 'EMPTY', drum.version - 1)).toMatchObject({
    status: 409,
    body: { code: 'STALE_WRITE' },
  });
  expect(drum.status).toBe('ACTIVE');
});

it('keeps a removed drum at the cables that were laid from it, and still accepts their markers', async () => {
  const drum = drumNamed('DR-96-01');
  const cable = findDemoRecord(project.cables, 'cableDesignation', 'VK 1 Lindenallee');
  const path = `/projects/${project.id}/cables/${cable.id}`;
  expect(await office.send('DELETE', `/materials/drums/${drum.id}`, {})).toMatchObject({ status: 200 });
  expect(await drumInStock(drum)).toBeUndefined();
  const { cableDrums } = (await crew.get(`/projects/${project.id}/offline/package`)).body;
  // Crews no longer receive the removed drum in their offline package, so it isn't offered there
  // for new cables.
  expect(cableDrums).not.toContainEqual(expect.objectContaining({ id: drum.id }));

  const [{ version }] = cable.ends;
  // The marker names a drum that is already removed. It must still be accepted, since the cable
  // was laid from that drum.
  const late = await crew.send('PATCH', `${path}/ends/A`, { marker: 21, cableDrumId: drum.id, version });
  expect(late.status).toBe(200);
  expect((await crew.get(path)).body.cableDrum).toMatchObject({ drumNumber: 'DR-96-01' });
  // A removed drum can be neither removed again nor changed. The version sent is the current one,
  // so the answer is 404 and not a version conflict.
  for (const [method, body] of [['DELETE'], ['PATCH', { version: drum.version, status: 'EMPTY' }]] as const) {
    expect(await office.send(method, `/materials/drums/${drum.id}`, body ?? {})).toMatchObject({
      status: 404,
    });
  }
});

it('lets everybody register drums and cassettes', async () => {
  // The spaces around the number are deliberate: the stock below lists the drum without them.
  const drum = { drumNumber: ' DR-12-7 ', rezizCount: 12, initialMeters: 100, supplier: null, note: null };
  const { cassettes: before } = await readStock();
  expect(await crew.send('POST', '/materials/drums', drum)).toMatchObject({ status: 200 });
  expect(await crew.send('POST', '/materials/drums', { ...drum, initialMeters: 0.5 })).toMatchObject({
    status: 400,
  });
  await crew.send('POST', '/materials/cassettes/receipts', { quantity: 30, note: 'Nachlieferung' });
  const { drums, cassettes } = await readStock();
  // The list must hold exactly one drum, so the refused one with 0.5 m wasn't stored. The drum is
  // full and yet low, so the limit is a length and not a share of the initial metres.
  expect(drums.filter(({ rezizCount }) => rezizCount === 12)).toMatchObject([
    { drumNumber: 'DR-12-7', status: 'ACTIVE', usedMeters: 0, remainingMeters: 100, isLowStock: true },
  ]);
  // The new receipt is expected at the front of the list, and the deletion below takes its id from
  // there.
  expect(cassettes.receipts[0]).toMatchObject({ quantity: 30, createdBy: { name: 'Jonas Beck' } });
  expect(cassettes.remainingCassettes).toBe(before.remainingCassettes + 30);
  await office.send('DELETE', `/materials/cassettes/receipts/${cassettes.receipts[0]?.id}`, {});
  // Deleting the receipt restores the whole cassette section, including the remaining number.
  expect((await readStock()).cassettes).toEqual(before);
});

async function readStock(query = ''): Promise<MaterialsSummary> {
  return (await crew.get(`/materials/summary${query}`)).body;
}

async function drumInStock({ id }: DrumRecord): Promise<CableDrum | undefined> {
  return (await readStock()).drums.find((drum) => drum.id === id);
}

/**
 * The version defaults to that of the record. Passing another one simulates a client with outdated
 * data.
 */
function changeStatus(client: TestClient, { id, version }: DrumRecord, status: string, seen = version) {
  return client.send('PATCH', `/materials/drums/${id}`, { version: seen, status });
}

function drumNamed(drumNumber: string): DrumRecord {
  return findDemoRecord(company.drums, 'drumNumber', drumNumber);
}

/**
 * Writes straight into the records, without the checks and version changes of a request. The cable
 * is returned so that a test can alter it further.
 */
function lay(name: string, drum: DrumRecord, [markerA, markerB]: [number, number]): CableRecord {
  const cable = findDemoRecord(project.cables, 'cableDesignation', name);
  cable.cableDrumId = drum.id;
  [cable.ends[0].marker, cable.ends[1].marker] = [markerA, markerB];
  return cable;
}
