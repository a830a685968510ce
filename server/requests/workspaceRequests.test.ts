/*
 * Tests the planning workspace over HTTP, from reading and saving plans to their approval, and the
 * views of cables that depend on it. Each test gets a new server with a demo project, because
 * saves and approvals change its records. The helpers look names up in site.project, the same
 * records that the server works on, so they see each change at once. saveBody takes the plan's id
 * and version from there, save sends the body, and approve reads the state once more before it
 * sends its request.
 */
import { randomUUID } from 'node:crypto';
import { afterEach, beforeEach, expect, it } from 'vitest';
import {
  CableDistribution,
  CableWithPath,
  MuffeWorkspace,
  PopWorkspace,
  WorkspaceSaved,
} from '../../src/core/contracts/networkPlanning.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import { findActivePlan, findDraft } from '../records/findPlan.ts';
import { type DemoSite, type Send, startDemoSite } from '../startDemoSite.ts';

let site: DemoSite;
let office: Send;
beforeEach(async () => {
  site = await startDemoSite('Birkenpark');
  office = await site.signIn('office');
});
afterEach(() => site.server.close());

/**
 * The lookups are functions because site is replaced before each test, and the ids belong to that
 * site.
 */
const muffeId = (name: string) => findDemoRecord(site.project.muffen, 'designation', name).id;
const popId = (name: string) => findDemoRecord(site.project.pops, 'designation', name).id;
const cable = (name: string) => findDemoRecord(site.project.cables, 'cableDesignation', name);
/**
 * Tubes are numbered from 1, while tubeIds is an array that starts at 0.
 */
const tube = (name: string, number: number) => found(cable(name).tubeIds[number - 1]);
/** A splice between an incoming and an outgoing tube. */
const pair = (source: [string, number], target: [string, number]) => {
  return { sourceTubeId: tube(...source), targetTubeId: tube(...target) };
};

/** The request body that saves the plan of a Muffe, based on its current state. */
function saveBody(ownerId: string, choices: object = {}) {
  // The draft comes first, as in the workspace itself. If there is neither a draft nor a plan in
  // force, planId and version are null, which is how the first save of a plan begins.
  const plan = findDraft(site.project, ownerId) ?? findActivePlan(site.project, ownerId);
  return {
    planId: plan?.id ?? null,
    version: plan?.version ?? null,
    requestId: randomUUID(),
    pairs: [],
    reserveTubeIds: [],
    evsChoices: [],
    ...choices,
  };
}
const save = (ownerId: string, body: object) =>
  office('POST', `/planning-workspace/MUFFE/${ownerId}/save`, body);
/**
 * Takes the version at the moment of the call, so it can follow a save directly. The pairs and
 * reserves stay out, because an approval names only the plan that it is based on.
 */
const approve = (ownerId: string) => {
  const { planId, version, requestId } = saveBody(ownerId);
  return office('POST', `/planning-workspace/MUFFE/${ownerId}/approve`, { planId, version, requestId });
};

it('shows the draft of an owner, otherwise its plan in force, otherwise no plan', async () => {
  const read = async (path: string) => (await office('GET', `/planning-workspace/${path}`)).body;
  expect(MuffeWorkspace.parse(await read(`MUFFE/${muffeId('M1')}`))).toMatchObject({
    owner: { designation: 'M1', schacht: { number: 'S-12' } },
    plan: { status: 'APPROVED' },
    validation: null,
    assignments: { length: 14 },
  });
  // M2 has three cables with 8, 4 and 12 tubes. Its draft is validated when it is read, whereas
  // the approved plan above and the POP's draft below have null there.
  expect(MuffeWorkspace.parse(await read(`MUFFE/${muffeId('M2')}`))).toMatchObject({
    cables: { length: 3 },
    tubes: { length: 8 + 4 + 12 },
    plan: { status: 'DRAFT' },
    validation: { valid: false },
  });
  const pop1 = PopWorkspace.parse(await read(`POP/${popId('P1')}`));
  expect(pop1).toMatchObject({ plan: { status: 'DRAFT' }, validation: null });
  // The second assignment takes tube 2 and position B, in the same cassette of the same EVS.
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

it('versions the KVz’s choice of tubes separately from the cable', async () => {
  const path = `/cables/${cable('C5').id}`;
  // A version that is left out means that the client knows of no choice yet. The default for
  // cableVersion is evaluated at each call, so it is current unless a test passes another one.
  const choose = (activeGroups: number[], version?: number, cableVersion = cable('C5').version) =>
    office('PATCH', `${path}/kvz-plan`, { version, cableVersion, activeGroups });
  const stale = { status: 409, body: { code: 'STALE_WRITE' } };
  const cableVersion = cable('C5').version;

  expect((await office('GET', path)).body).toMatchObject({ kvzPlanConfigured: false });
  // There is no choice yet that could have version 0.
  expect(await choose([1], 0)).toMatchObject(stale);
  // Both versions are right here, so the 400 concerns group 5 itself.
  expect(await choose([5])).toMatchObject({ status: 400 });
  // The groups keep the order in which they were sent. The first choice has version 0, and the
  // version of the cable doesn't move.
  expect((await choose([3, 1])).body).toMatchObject({
    kvzPlanConfigured: true,
    kvzActiveGroups: [3, 1],
    kvzPlanVersion: 0,
    version: cableVersion,
  });
  // The same call without a version that was right before is now stale, because a choice exists.
  expect(await choose([2])).toMatchObject(stale);
  // The choice's version is right and only the cable's is wrong, which is enough for a refusal.
  expect(await choose([], 0, cableVersion + 1)).toMatchObject(stale);
  // An empty choice is still a choice: it is stored and raises the version to 1.
  expect((await choose([], 0)).body).toMatchObject({ kvzActiveGroups: [], kvzPlanVersion: 1 });
  expect(await choose([1], 0)).toMatchObject(stale);
  expect(cable('C5').kvzPlan).toEqual({ activeGroups: [], version: 1 });
});

it('plans two Muffen from scratch to their approval, with a KVz that is connected through both', async () => {
  // Closes the server from beforeEach here, because afterEach closes only the one that site holds
  // at the end.
  site.server.close();
  site = await startDemoSite('Erlengrund');
  office = await site.signIn('office');
  // Checks the status at once, so that a failed preparation shows up here and not as a puzzling
  // error later.
  const create = async (path: string, body: object) => {
    const answer = await office('POST', path, { note: null, ...body });
    expect(answer).toMatchObject({ status: 200 });
    return `${answer.body.id}`;
  };
  const lay = (name: string, rezizCount: number, path: string, ends: object) =>
    office('POST', path, { rezizCount, fibersPerTube: 12, cableDesignation: name, ...ends });
  const pop = await create('/pops', { designation: 'P', address: 'Erlenweg 1' });
  const kvz = { address: 'Erlenweg 2', plannedCassettes: 2 };
  const [kvz1, kvz2] = [
    await create('/manual/kvz', { ...kvz, number: '1' }),
    await create('/manual/kvz', { ...kvz, number: '2' }),
  ];
  const [first, second] = [
    await create('/manual/muffen', { address: 'Erlenweg 3', designation: 'M1' }),
    await create('/manual/muffen', { address: 'Erlenweg 4', designation: 'M2' }),
  ];
  // With 12 fibres per tube, trunk has 6 tubes, near 2, transit 3 and far 2. The network runs from
  // the POP through the first Muffe to KVz 1, and on through the second Muffe to KVz 2.
  await lay('trunk', 72, `/pops/${pop}/cables`, { muffeId: first });
  await lay('near', 24, '/cables', { sourceMuffeId: first, targetType: 'KVZ', targetId: kvz1 });
  await lay('transit', 36, '/cables', { sourceMuffeId: first, targetType: 'MUFFE', targetId: second });
  await lay('far', 24, '/cables', { sourceMuffeId: second, targetType: 'KVZ', targetId: kvz2 });
  // The choice for a KVz has to exist before tubes are paired with its cable, otherwise the save
  // is refused with KVZ_PLAN_REQUIRED.
  for (const [name, activeGroups] of [['near', [1, 2]] as const, ['far', [1]] as const]) {
    const { id, version } = cable(name);
    await office('PATCH', `/cables/${id}/kvz-plan`, { cableVersion: version, activeGroups });
  }

  const saved = async (ownerId: string, choices: object) =>
    WorkspaceSaved.parse((await save(ownerId, saveBody(ownerId, choices))).body);
  const farSide = { pairs: [pair(['transit', 1], ['far', 1])], reserveTubeIds: [tube('far', 2)] };
  // Tubes 2 and 3 of transit have neither a pair nor a reserve yet, so the plan can be saved but
  // not approved.
  expect(await saved(second, farSide)).toMatchObject({ validation: { valid: false } });
  expect(await approve(second)).toMatchObject({ status: 409, body: { code: 'PLAN_INVALID' } });
  const rest = [tube('transit', 2), tube('transit', 3)];
  // Sends only the missing reserves. The plan becomes valid because a save adds to the draft and
  // keeps the earlier pair and reserve.
  expect(await saved(second, { reserveTubeIds: rest })).toMatchObject({ validation: { valid: true } });
  expect(await approve(second)).toMatchObject({ status: 200, body: { active: true } });

  // A reserve alone must not make the transit cable an incoming one.
  await saved(first, { reserveTubeIds: [tube('transit', 3)] });
  const transit = { cableId: cable('transit').id, role: 'OUTGOING' };
  expect(findDraft(site.project, first)?.cables).toContainEqual(transit);
  await saved(first, { pairs: [pair(['trunk', 1], ['near', 1]), pair(['trunk', 2], ['transit', 1])] });
  // Trunk has 6 tubes, of which 1 and 2 are paired. With tube 3 of transit reserved earlier, this
  // save accounts for the last of the 11 tubes.
  const left = [3, 4, 5, 6].map((number) => tube('trunk', number));
  await saved(first, { reserveTubeIds: [...left, tube('near', 2), tube('transit', 2)] });
  // A cable that is laid after the last save must be added to the plan, too.
  await lay('later', 12, '/cables', { sourceMuffeId: first, targetType: 'KVZ', targetId: kvz1 });
  const view = async () =>
    MuffeWorkspace.parse((await office('GET', `/planning-workspace/MUFFE/${first}`)).body);
  // Nothing was saved since the cable was laid, but its one tube is open and makes the plan
  // invalid.
  expect(await view()).toMatchObject({ validation: { valid: false } });
  expect(await approve(first)).toMatchObject({ status: 409, body: { code: 'PLAN_INVALID' } });
  await saved(first, { reserveTubeIds: [tube('later', 1)] });
  expect(await view()).toMatchObject({ validation: { valid: true } });
  expect(await approve(first)).toMatchObject({ status: 200, body: { active: true } });

  const plan = found(findActivePlan(site.project, first));
  const roles = plan.cables.map(({ cableId, role }) => {
    return `${site.project.cables.get(cableId)?.cableDesignation} ${role}`;
  });
  expect(roles).toEqual(['trunk INCOMING', 'near OUTGOING', 'transit OUTGOING', 'later OUTGOING']);
  // Both pairs lead to a KVz: trunk 1 directly through near, and trunk 2 through transit, which
  // the second Muffe's plan joins to far.
  expect(plan.assignments.map(({ requiresKvzReady }) => requiresKvzReady)).toEqual([true, true]);
});

it('repeats its answer to a repeated save, and refuses another save with the same request id', async () => {
  const id = muffeId('M2');
  // One body for both saves, and so one requestId. Calling saveBody twice would make two separate
  // saves.
  const body = saveBody(id, { reserveTubeIds: [tube('C4', 1)] });
  const [first, again] = [await save(id, body), await save(id, body)];
  expect([first.status, again.status, again.body]).toEqual([200, 200, first.body]);
  expect(findDraft(site.project, id)?.reserves).toHaveLength(1);
  // The same id with other content is neither repeated nor carried out.
  expect(await save(id, { ...body, reserveTubeIds: [] })).toMatchObject({
    status: 409,
    body: { code: 'IDEMPOTENCY_CONFLICT' },
  });
});

it('saves all 2,048 tubes of a cable in one request', async () => {
  const [id, other] = [muffeId('M2'), muffeId('M1')];
  // 24,576 fibres at 12 per tube make 2,048 tubes.
  const construction = { rezizCount: 24_576, fibersPerTube: 12 };
  for (const cableDesignation of ['in', 'on']) {
    const ends = { sourceMuffeId: id, targetType: 'MUFFE', targetId: other };
    await office('POST', '/cables', { ...construction, cableDesignation, ...ends });
  }
  // Joins each tube of one cable to the tube with the same number in the other. The limit of 3 MiB
  // for this request leaves 1,536 bytes for each of the 2,048 pairs.
  const pairs = cable('in').tubeIds.map((_, index) => pair(['in', index + 1], ['on', index + 1]));
  expect(await save(id, saveBody(id, { pairs }))).toMatchObject({ status: 200 });
  expect(findDraft(site.project, id)?.assignments).toHaveLength(2048);
});

// The choices are functions because the table is built before any site exists. groups is no part
// of the request: it sets the KVz's choice for C5 beforehand. With group 2 chosen, tube 1 of C5 is
// reserved, and without any choice the plan for the KVz is missing. For M1, a wrong id is stale,
// while the right one meets a plan that is already approved.
it.each<readonly [code: string, muffe: string, choices: () => object]>([
  ['STALE_WRITE', 'M2', () => ({ planId: null, version: null })],
  ['STALE_WRITE', 'M2', () => ({ version: 99 })],
  ['STALE_WRITE', 'M1', () => ({ planId: null, version: null })],
  ['PLAN_IMMUTABLE', 'M1', () => ({})],
  ['KVZ_PLAN_REQUIRED', 'M2', () => ({ pairs: [pair(['C4', 1], ['C5', 1])] })],
  ['KVZ_GROUP_RESERVED', 'M2', () => ({ pairs: [pair(['C4', 1], ['C5', 1])], groups: [2] })],
  ['INVALID_TUBE_MAPPING', 'M2', () => ({ pairs: [pair(['C1', 1], ['C5', 1])], groups: [1] })],
  ['INVALID_TUBE_MAPPING', 'M2', () => ({ pairs: [pair(['C4', 1], ['C4', 2])] })],
  ['INVALID_TUBE_MAPPING', 'M2', () => ({ reserveTubeIds: [tube('C1', 1)] })],
  [
    'TUBE_ALREADY_ALLOCATED',
    'M2',
    () => ({ pairs: [pair(['C4', 1], ['C5', 1])], reserveTubeIds: [tube('C4', 1)], groups: [1] }),
  ],
])('refuses a save with %s at %s, and changes nothing', async (code, muffe, choose) => {
  const { groups, ...choices }: { groups?: number[] } = choose();
  // Has to happen before the copy below, or the comparison at the end would find this change as
  // well.
  if (groups) cable('C5').kvzPlan = { activeGroups: groups, version: 0 };
  const id = muffeId(muffe);
  // A deep copy, since site.project is the live record, which would otherwise be compared with
  // itself.
  const before = structuredClone(site.project);
  expect(await save(id, saveBody(id, choices))).toMatchObject({ status: 409, body: { code } });
  expect(site.project).toEqual(before);
});

it('refuses to approve a revision in the planning workspace', async () => {
  // P1 has a draft, so saveBody finds a matching id and version, and the refusal can't come from
  // stale values.
  const id = popId('P1');
  const { planId, version, requestId } = saveBody(id);
  expect(
    await office('POST', `/planning-workspace/POP/${id}/approve`, { planId, version, requestId }),
  ).toMatchObject({ status: 409, body: { code: 'CREATE_PLAN_REVISION' } });
});

it('shows how the plan in force uses the tubes of a cable, and where the cable runs', async () => {
  const read = async (name: string, owner: string) => {
    const path = `/planning/distribution/${cable(name).id}?${owner}`;
    // Reduces the groups to their states, which makes a cable with eight tubes readable as one
    // short list.
    const { groups, ...rest } = CableDistribution.parse((await office('GET', path)).body);
    return { ...rest, states: groups.map(({ state }) => state) };
  };
  const atMuffe = (name: string) => `ownerType=MUFFE&ownerId=${muffeId(name)}`;
  expect(await read('C2', atMuffe('M1'))).toMatchObject({
    cable: { label: expect.stringContaining('C2') },
    plan: { status: 'APPROVED' },
    connected: true,
    states: [...Array(6).fill('SPLICE'), ...Array(2).fill('RESERVE')],
  });
  expect(await read('C3', atMuffe('M1'))).toMatchObject({ states: Array(4).fill('UNASSIGNED') });
  // M2 has only a draft, and this view counts only a plan in force. So the plan is null and no
  // state applies, although the cable's course is confirmed.
  expect(await read('C2', atMuffe('M2'))).toMatchObject({
    plan: null,
    connected: false,
    topologyConfirmed: true,
    states: Array(8).fill('NOT_APPLICABLE'),
  });

  const answer = await office('GET', `/cables/${cable('C6').id}?planningPath=true`);
  const [segment] = CableWithPath.parse(answer.body).planningPath.segments;
  expect(segment?.ends.map(({ label }) => label)).toEqual(['P2', 'KVz 104']);
});
