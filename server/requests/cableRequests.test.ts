import { afterEach, beforeEach, expect, it } from 'vitest';
import { findDemoRecord } from '../findDemoRecord.ts';
import { type DemoSite, type Send, startDemoSite } from '../startDemoSite.ts';

let site: DemoSite;
let office: Send;
let crew: Send;
beforeEach(async () => {
  site = await startDemoSite();
  office = await site.signIn('office');
  crew = await site.signIn('crew1');
});
afterEach(() => site.server.close());

it('writes one end of a cable without touching the version of the other', async () => {
  const cable = cableNamed('VK 1 Lindenallee');
  const versions = cable.ends.map(({ version }) => version);
  for (const [index, { side }] of cable.ends.entries()) {
    const end = { marker: 100 + index * 20.5, version: versions[index] };
    expect(await crew('PATCH', `/cables/${cable.id}/ends/${side}`, end)).toMatchObject({ status: 200 });
  }
  const read = await crew('GET', `/cables/${cable.id}`);
  expect(read.body.calculatedLength).toBe(20.5);
  const late = await crew('PATCH', `/cables/${cable.id}/ends/A`, { marker: 1, version: versions[0] });
  expect(late.body).toEqual({ code: 'STALE_WRITE' });
});

it('lays a cable once, and only in ducts that run past its ends', async () => {
  const muffe = findDemoRecord(site.project.muffen, 'designation', 'M1');
  const kvz = findDemoRecord(site.project.kvz, 'number', 'KVz 1');
  const [duct, foreignDuct] = ['MRV 14 Aue', 'MRV 12 Wiesenweg'].map(
    (name) => findDemoRecord(site.project.bundles, 'designation', name).ducts[5]?.id,
  );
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
  const laid = await office('POST', '/cables', { ...cable, targetDuctId: duct });
  expect(laid.body).toMatchObject({ tubeCount: 8, kvzId: kvz.id, muffeAId: muffe.id });
  expect(muffe.connectionsConfirmed).toBe(false);
  const again = await office('POST', '/cables', { ...cable, targetDuctId: duct });
  expect(again).toMatchObject({ status: 409, body: { code: 'CONNECTION_EXISTS' } });
});

it('removes a connection with all that hangs on it, unless an approved plan needs it', async () => {
  const { project } = site;
  const planned = cableNamed('VK 1 Lindenallee');
  const preview = await office('GET', `/connections/${planned.id}/deletion-preview`);
  expect(preview.body).toEqual({ blockedByApprovedPlan: true, hasCompletedWork: true });
  const refused = await office('DELETE', `/connections/${planned.id}`, { version: planned.version });
  expect(refused.body).toEqual({ code: 'CABLE_IN_APPROVED_PLAN' });

  const muffe = findDemoRecord(project.muffen, 'designation', 'M1');
  const former = cableNamed('Altkabel 7');
  const directions = muffe.works.length;
  await office('DELETE', `/connections/${former.id}`, { version: former.version });
  expect(muffe.works).toHaveLength(directions - 1);
  expect([...project.tubes.values()].some(({ cableId }) => cableId === former.id)).toBe(false);
  expect(await crew('GET', '/offline/package')).toMatchObject({ status: 200 });
  expect(await crew('GET', `/muffen/${muffe.id}/works`)).toMatchObject({ body: { total: directions - 1 } });
});

it('lets a former cable end at its POP, whose closure then has one direction less', async () => {
  const { project } = site;
  const former = cableNamed('Altkabel 7');
  const houseMuffe = findDemoRecord(project.muffen, 'designation', 'M3');
  const pop = findDemoRecord(project.pops, 'designation', 'MFG Süd');
  const transfer = (cable: typeof former, popId: string) =>
    office('POST', `/connections/${cable.id}/transfer-to-pop`, {
      version: cable.version,
      popId,
      side: 'A',
      reason: 'Bestand geprüft',
      confirmed: true,
      acknowledgeCompletedWork: false,
    });
  expect((await transfer(cableNamed('VK 4 Wiesenweg'), pop.id)).body).toEqual({
    code: 'TRANSFER_NOT_ALLOWED',
  });
  expect((await transfer(former, pop.id)).body).toMatchObject({ popId: pop.id, popSide: 'A' });
  expect(houseMuffe.works.some(({ cableId }) => cableId === former.id)).toBe(false);
});

it.each([
  [
    'what the plan controls',
    'office',
    'HK 1 Bahnhofstraße',
    { spliced: true },
    'SPLICE_PLAN_CONTROLS_COMPLETION',
  ],
  ['a length that markers tell', 'office', 'Altkabel 7', { cableLength: 12 }, 'MARKERS_REQUIRED'],
  ['notes by a crew', 'crew1', 'Altkabel 7', { technicalNotes: 'x' }, 'FORBIDDEN'],
])('takes no direction data twice or from the wrong hand: %s', async (_, login, name, fields, code) => {
  const send = await site.signIn(login);
  expect((await changeDirection(send, name, fields)).body).toEqual({ code });
});

it('passes the label of a direction on to the end of its cable', async () => {
  const cable = cableNamed('Altkabel 7');
  const [, atMuffe] = cable.ends;
  const version = atMuffe.version;
  const answer = await changeDirection(crew, 'Altkabel 7', { cableLabelInstalled: false });
  expect(answer.body.cableLabelInstalled).toBe(false);
  expect(atMuffe).toMatchObject({ physicalLabelInstalled: false, version: version + 1 });
});

it('keeps a place of a bundle while a cable that lies in it ends there', async () => {
  const bundle = findDemoRecord(site.project.bundles, 'designation', 'MRV 14 Aue');
  const remove = (type: string) => {
    const location = bundle.locations.find((candidate) => candidate.type === type);
    return office('DELETE', `/bundles/${bundle.id}/locations/${location?.id}`, { version: bundle.version });
  };
  expect((await remove('KVZ')).body).toEqual({ code: 'BUNDLE_LOCATION_IN_USE' });
  expect((await remove('SCHACHT')).body).toEqual({ code: 'BUNDLE_LOCATION_IN_USE' });
  expect((await remove('POP')).body).toMatchObject({ version: 1, locations: { length: 2 } });
});

function cableNamed(name: string) {
  return findDemoRecord(site.project.cables, 'cableDesignation', name);
}

function changeDirection(send: Send, cableName: string, fields: object) {
  const muffe = findDemoRecord(site.project.muffen, 'designation', 'M1');
  const direction = muffe.works.find(({ cableId }) => cableId === cableNamed(cableName).id);
  const body = { ...fields, version: direction?.version };
  return send('PATCH', `/muffen/${muffe.id}/works/${direction?.id}`, body);
}
