/*
 * Tests the requests on cables, their connections, the directions at a Muffe and the places of a
 * bundle, sent by an administrator and by a crew. Each test starts its own demo site, so changes
 * don't reach the next test. After a request, the tests check the answer and often also the record
 * in `site.project`, which is the one the server works on. Writes carry a version taken from a
 * record or from an earlier answer, so the order of the calls matters.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { PeriodReport } from '../../src/core/contracts/periodReport.ts';
import { WorkSummary } from '../../src/core/contracts/work.ts';
import { formatBerlinDate } from '../../src/core/display/berlinDay.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import { type DemoSite, type Send, startDemoSite } from '../startDemoSite.ts';
import { drumsInStock } from '../views/drumViews.ts';

let site: DemoSite;
let office: Send;
let crew: Send;
beforeEach(async () => {
  site = await startDemoSite();
  office = await site.signIn('office');
  crew = await site.signIn('crew1');
});
afterEach(() => site.server.close());

it('writes one end of a cable without changing the version of the other', async () => {
  const cable = cableNamed('VK 1 Lindenallee');
  // Both versions are noted before the first write. If writing one end also raised the version of
  // the other, the second write would be refused as stale.
  const versions = cable.ends.map(({ version }) => version);
  for (const [index, { side }] of cable.ends.entries()) {
    // The markers become 100 + 0 × 20.5 = 100 and 100 + 1 × 20.5 = 120.5, hence the calculated
    // length of 20.5 below.
    const end = { marker: 100 + index * 20.5, version: versions[index] };
    expect(await crew('PATCH', `/cables/${cable.id}/ends/${side}`, end)).toMatchObject({ status: 200 });
  }
  const read = await crew('GET', `/cables/${cable.id}`);
  expect(read.body.calculatedLength).toBe(20.5);
  // The first write has used up this version, so sending it again has to fail.
  const late = await crew('PATCH', `/cables/${cable.id}/ends/A`, { marker: 1, version: versions[0] });
  expect(late.body).toEqual({ code: 'STALE_WRITE' });
});

it('lays a cable only once, and only in ducts that run past its ends', async () => {
  const muffe = findDemoRecord(site.project.muffen, 'designation', 'M1');
  const kvz = findDemoRecord(site.project.kvz, 'number', 'KVz 1');
  // Takes the sixth duct of each bundle. The first bundle runs past both ends of the new cable,
  // the second doesn't run past the KVz.
  const [duct, foreignDuct] = ['MRV 14 Aue', 'MRV 12 Wiesenweg'].map(
    (name) => findDemoRecord(site.project.bundles, 'designation', name).ducts[5]?.id,
  );
  // Set by hand, to show below that laying a cable at the Muffe withdraws the confirmation.
  muffe.connectionsConfirmed = true;
  const cable = {
    lineIdentifier: 'L-new',
    rezizCount: 96,
    fibersPerTube: 12,
    sourceMuffeId: muffe.id,
    targetType: 'KVZ',
    targetId: kvz.id,
    sourceDuctId: duct,
    targetDuctId: foreignDuct,
  };
  expect((await office('POST', '/cables', cable)).body).toEqual({ code: 'DUCT_WRONG_LOCATION' });
  // Works only if the refused attempt has left nothing behind; otherwise this connection would
  // already exist. The 96 of `rezizCount` at 12 fibers per tube make 8 tubes.
  const laid = await office('POST', '/cables', { ...cable, targetDuctId: duct });
  expect(laid.body).toMatchObject({ tubeCount: 8, kvzId: kvz.id, muffeAId: muffe.id });
  expect(muffe.connectionsConfirmed).toBe(false);
  const again = await office('POST', '/cables', { ...cable, targetDuctId: duct });
  expect(again).toMatchObject({ status: 409, body: { code: 'CONNECTION_EXISTS' } });
});

it('removes a connection from the network, but keeps the work that crews have recorded on it', async () => {
  const { project } = site;
  const muffe = findDemoRecord(project.muffen, 'designation', 'M2');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 17');
  const line = { lineIdentifier: 'L-new', rezizCount: 96, fibersPerTube: 12 };
  const ends = { sourceMuffeId: muffe.id, targetType: 'KVZ', targetId: kvz.id };
  const { body: laid } = await office('POST', '/cables', { ...line, ...ends });
  // A function, since the preview is asked for twice: before and after the crew has worked on the
  // cable.
  const preview = () => office('GET', `/connections/${laid.id}/deletion-preview`);
  expect((await preview()).body).toEqual({ blockedByApprovedPlan: false, hasCompletedWork: false });

  const drum = findDrum('DR-96-01');
  // Version 0 fits both ends, as neither has been written since the cable was laid.
  const read = { version: 0, cableDrumId: drum.id, physicalLabelInstalled: true };
  await crew('PATCH', `/cables/${laid.id}/ends/A`, { ...read, marker: 100 });
  await crew('PATCH', `/cables/${laid.id}/ends/B`, { ...read, marker: 250 });
  // Laying the cable has also given the Muffe a direction for it, which carries the splicing work.
  const direction = found(muffe.works.find(({ cableId }) => cableId === laid.id));
  const { version } = direction;
  await crew('PATCH', `/muffen/${muffe.id}/works/${direction.id}`, { spliced: true, version });
  // Counted with the new direction included, so the removal must take away exactly one.
  const count = muffe.works.length;
  expect((await preview()).body).toEqual({ blockedByApprovedPlan: false, hasCompletedWork: true });

  // Reads the three places where recorded work shows: the report, the drum and the history of the
  // KVz. Reading them the same way before and after the removal lets the test compare them as a
  // whole.
  const readRecords = async () => ({
    done: await readDone(),
    drum: findDrum('DR-96-01'),
    atKvz: (await office('GET', `/history?kvzId=${kvz.id}`)).body.total,
  });
  const before = await readRecords();
  expect(before.done).toMatchObject({
    M2: { splicesCompletedInPeriod: 1 },
    'KVz 17': { cablesMeasured: [{}] },
  });
  expect(await office('DELETE', `/connections/${laid.id}`, { version: laid.version })).toMatchObject({
    status: 200,
  });
  // The history of the KVz gets an entry about the removal.
  expect(await readRecords()).toEqual({ ...before, atKvz: before.atKvz + 1 });
  expect(muffe.works).toHaveLength(count - 1);
  expect(await crew('GET', `/cables/${laid.id}`)).toMatchObject({ status: 404 });
  expect((await crew('GET', `/cables?kvzId=${kvz.id}`)).body.total).toBe(0);
  // The recorded work still refers to a cable that has left the network, and the offline package
  // must be built all the same.
  expect(await crew('GET', '/offline/package')).toMatchObject({ status: 200 });
});

it('refuses to remove a connection that an approved plan uses', async () => {
  const { id, version } = cableNamed('VK 1 Lindenallee');
  const preview = await office('GET', `/connections/${id}/deletion-preview`);
  expect(preview.body).toEqual({ blockedByApprovedPlan: true, hasCompletedWork: true });
  // Completed work alone doesn't prevent a removal, as the test above shows, so the refusal here
  // comes from the approved plan.
  const refused = await office('DELETE', `/connections/${id}`, { version });
  expect(refused.body).toEqual({ code: 'CABLE_IN_APPROVED_PLAN' });
});

it('marks a plan for review while a cable ends at its Muffe that the plan doesn’t know', async () => {
  const closures = ['M1', 'M5', 'M6'].map((name) => findDemoRecord(site.project.muffen, 'designation', name));
  const [m1, m5, m6] = closures.map(({ id }) => ({ type: 'MUFFE', id, microductId: null }));
  // Lists the Muffen whose plan needs review. It reads a single page of 50, so a demo project with
  // more Muffen than that would need further pages.
  const listOutdated = async () => {
    const { objects } = WorkSummary.parse((await office('GET', '/work?kind=Muffe&pageSize=50')).body);
    return objects.filter(({ planNeedsReview }) => planNeedsReview).map(({ label }) => label);
  };
  // M4 needs review in the demo data from the start, so it stays in each list below.
  expect(await listOutdated()).toEqual(['S1 · M4']);

  const line = { targetType: 'MUFFE', targetId: m6?.id, lineIdentifier: 'L-new' };
  const { body: laid } = await office('POST', `/muffen/${m5?.id}/connections`, line);
  // The new cable runs from M5 to M6, and neither plan knows it.
  expect(await listOutdated()).toEqual(['S1 · M4', 'S27 · M5', 'S28 · M6']);

  // Corrects the cable to run from M5 to M1 instead of to M6.
  const run = { version: 0, mode: 'CORRECT', a: m5, b: m1, reason: 'Endet in M1', newRole: 'INCOMING' };
  const input = { ...run, reserveNewEnds: true, swapSides: false, orientationConfirmed: false };
  const path = `/cables/${laid.id}/topology`;
  // The correction takes two rounds. The first preview gives the token for staging the change; the
  // staged change has its own version and needs a preview of its own, whose token allows it to be
  // applied.
  const { token } = (await office('POST', `${path}/preview`, input)).body;
  const { body: staged } = await office('POST', `${path}/stage`, { ...input, token, confirmed: true });
  const change = `/technical-changes/${staged.id}`;
  const { body: ready } = await office('POST', `${change}/preview`, { version: staged.version });
  const confirmed = { version: staged.version, token: ready.token, confirmed: true, carryUnchanged: false };
  expect(await office('POST', `${change}/apply`, confirmed)).toMatchObject({ status: 200 });
  // M6 has lost the cable and drops out, M1 has gained it, and M5 keeps its end and stays.
  expect(await listOutdated()).toEqual(['S1 · M1', 'S1 · M4', 'S27 · M5']);

  // Read from the record, because the cable has been changed since `laid` was answered.
  const { version } = found(site.project.cables.get(laid.id));
  expect(await office('DELETE', `/connections/${laid.id}`, { version })).toMatchObject({ status: 200 });
  expect(await listOutdated()).toEqual(['S1 · M4']);
});

it('moves the end of an older cable to its POP, and removes the direction at the Muffe', async () => {
  const { project } = site;
  const former = cableNamed('Altkabel 7');
  const houseMuffe = findDemoRecord(project.muffen, 'designation', 'M3');
  const pop = findDemoRecord(project.pops, 'designation', 'MFG Süd');
  // Reads the cable's version at each call, and leaves completed work unacknowledged unless told
  // otherwise.
  const transfer = (cable: typeof former, popId: string, acknowledgeCompletedWork = false) =>
    office('POST', `/connections/${cable.id}/transfer-to-pop`, {
      version: cable.version,
      popId,
      side: 'A',
      reason: 'Bestand geprüft',
      confirmed: true,
      acknowledgeCompletedWork,
    });
  expect((await transfer(cableNamed('VK 4 Wiesenweg'), pop.id)).body).toEqual({
    code: 'TRANSFER_NOT_ALLOWED',
  });
  // The first attempt only brings up the question about completed work. It must leave the cable as
  // it is, so that the same request succeeds once the work is acknowledged.
  const asked = await transfer(former, pop.id);
  expect(asked.body).toEqual({ code: 'COMPLETED_WORK_CONFIRMATION_REQUIRED' });
  expect((await transfer(former, pop.id, true)).body).toMatchObject({ popId: pop.id, popSide: 'A' });
  expect(houseMuffe.works.some(({ cableId }) => cableId === former.id)).toBe(false);
});

// Each row holds a title, the login, the cable, the fields to write and the expected code. The
// first two rows are refused even to the administrator, so they rest on the state of the cable and
// not on rights.
it.each([
  [
    'completion that the splice plan controls',
    'office',
    'HK 1 Bahnhofstraße',
    { spliced: true },
    'SPLICE_PLAN_CONTROLS_COMPLETION',
  ],
  ['a length that follows from the markers', 'office', 'Altkabel 7', { cableLength: 12 }, 'MARKERS_REQUIRED'],
  ['notes by a crew', 'crew1', 'Altkabel 7', { technicalNotes: 'x' }, 'FORBIDDEN'],
])('refuses to write on a direction: %s', async (_, login, name, fields, code) => {
  const send = await site.signIn(login);
  expect((await changeDirection(send, name, fields)).body).toEqual({ code });
});

it('copies the label of a direction to the end of its cable', async () => {
  const cable = cableNamed('Altkabel 7');
  const [, atMuffe] = cable.ends;
  // Copied as a number before the request, since the server raises the version on this same
  // record.
  const version = atMuffe.version;
  const answer = await changeDirection(crew, 'Altkabel 7', { cableLabelInstalled: false });
  expect(answer.body.cableLabelInstalled).toBe(false);
  expect(atMuffe).toMatchObject({ physicalLabelInstalled: false, version: version + 1 });
});

it('refuses to remove a place from a bundle while a cable in the bundle ends there', async () => {
  const bundle = findDemoRecord(site.project.bundles, 'designation', 'MRV 14 Aue');
  // Takes the version of the bundle anew for each attempt, so no refusal below can come from an
  // old version.
  const remove = (type: string) => {
    const location = bundle.locations.find((candidate) => candidate.type === type);
    return office('DELETE', `/bundles/${bundle.id}/locations/${location?.id}`, { version: bundle.version });
  };
  expect((await remove('KVZ')).body).toEqual({ code: 'BUNDLE_LOCATION_IN_USE' });
  expect((await remove('SCHACHT')).body).toEqual({ code: 'BUNDLE_LOCATION_IN_USE' });
  // Only this removal succeeds, so the bundle reaches version 1 after three attempts, and two of
  // its places are left.
  expect((await remove('POP')).body).toMatchObject({ version: 1, locations: { length: 2 } });
});

/**
 * Goes through the stock view instead of the record, so that what the view works out for a drum is
 * compared too.
 */
function findDrum(drumNumber: string) {
  const { store } = site.server;
  const company = found(store.records.companies.get(site.project.companyId));
  return found(drumsInStock(store, company, null).find((drum) => drum.drumNumber === drumNumber));
}

/** The work that today's report lists for each object. */
async function readDone() {
  // The day has to be the one in Berlin, to match `tz` in the query. Shortly after midnight there,
  // the UTC date is still the day before.
  const today = formatBerlinDate(Date.now());
  const query = `dateFrom=${today}&dateTo=${today}&tz=Europe%2FBerlin`;
  const { kvz, muffen } = PeriodReport.parse((await office('GET', `/reports/period?${query}`)).body);
  // KVz and Muffen share one object, keyed by number or designation. This needs names that don't
  // coincide, since a later entry would replace an earlier one.
  return Object.fromEntries([
    ...kvz.map(({ number, doneInPeriod }) => [number, doneInPeriod]),
    ...muffen.map(({ designation, doneInPeriod }) => [designation, doneInPeriod]),
  ]);
}

function cableNamed(name: string) {
  return findDemoRecord(site.project.cables, 'cableDesignation', name);
}

/**
 * Writes on the direction that the cable has at M1, so it suits only cables that end there. The
 * version is read at the time of the call.
 */
function changeDirection(send: Send, cableName: string, fields: object) {
  const muffe = findDemoRecord(site.project.muffen, 'designation', 'M1');
  const direction = muffe.works.find(({ cableId }) => cableId === cableNamed(cableName).id);
  const body = { ...fields, version: direction?.version };
  return send('PATCH', `/muffen/${muffe.id}/works/${direction?.id}`, body);
}
