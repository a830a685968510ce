import { afterEach, beforeEach, expect, it } from 'vitest';
import { MuffeWorkspace, PopWorkspace } from '../../src/core/contracts/networkPlanning.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { type DemoSite, type Send, startDemoSite } from '../startDemoSite.ts';

let site: DemoSite;
let office: Send;
beforeEach(async () => {
  site = await startDemoSite('Birkenpark');
  office = await site.signIn('office');
});
afterEach(() => site.server.close());

const muffeId = (name: string) => findDemoRecord(site.project.muffen, 'designation', name).id;
const popId = (name: string) => findDemoRecord(site.project.pops, 'designation', name).id;
const cable = (name: string) => findDemoRecord(site.project.cables, 'cableDesignation', name);

it('shows the draft of an owner, else its plan in force, else none', async () => {
  const read = async (path: string) => (await office('GET', `/planning-workspace/${path}`)).body;
  expect(MuffeWorkspace.parse(await read(`MUFFE/${muffeId('M1')}`))).toMatchObject({
    owner: { designation: 'M1', schacht: { number: 'S-12' } },
    plan: { status: 'APPROVED' },
    validation: null,
    assignments: { length: 14 },
  });
  expect(MuffeWorkspace.parse(await read(`MUFFE/${muffeId('M2')}`))).toMatchObject({
    cables: { length: 3 },
    tubes: { length: 8 + 4 + 12 },
    plan: { status: 'DRAFT' },
    validation: { valid: false },
  });
  const pop1 = PopWorkspace.parse(await read(`POP/${popId('P1')}`));
  expect(pop1).toMatchObject({ plan: { status: 'DRAFT' }, validation: null });
  expect(pop1.assignments[1]).toMatchObject({
    sourceTube: { connectionId: cable('C1').id, number: 2 },
    evs: { number: 1 },
    cassette: { number: 1 },
    position: { code: 'B' },
  });
  expect(PopWorkspace.parse(await read(`POP/${popId('P2')}`))).toMatchObject({
    plan: null,
    validation: null,
  });
});

it("keeps a cabinet's choice of tubes in a version of its own", async () => {
  const path = `/cables/${cable('C5').id}`;
  const choose = (activeGroups: number[], version?: number, cableVersion = cable('C5').version) =>
    office('PATCH', `${path}/kvz-plan`, { version, cableVersion, activeGroups });
  const stale = { status: 409, body: { code: 'STALE_WRITE' } };
  const cableVersion = cable('C5').version;

  expect((await office('GET', path)).body).toMatchObject({ kvzPlanConfigured: false });
  expect(await choose([1], 0)).toMatchObject(stale);
  expect(await choose([5])).toMatchObject({ status: 400 });
  expect((await choose([3, 1])).body).toMatchObject({
    kvzPlanConfigured: true,
    kvzActiveGroups: [3, 1],
    kvzPlanVersion: 0,
    version: cableVersion,
  });
  expect(await choose([2])).toMatchObject(stale);
  expect(await choose([], 0, cableVersion + 1)).toMatchObject(stale);
  expect((await choose([], 0)).body).toMatchObject({ kvzActiveGroups: [], kvzPlanVersion: 1 });
  expect(await choose([1], 0)).toMatchObject(stale);
  expect(cable('C5').kvzPlan).toEqual({ activeGroups: [], version: 1 });
});
