/*
 * Takes splice plans of Muffen and POPs through their life over HTTP: draft, validation, approval,
 * completed splices, withdrawal and next revision. Writes carry the version they are based on, and
 * an approval also carries the token of the latest validation, so much of the file is about which
 * version or token is current. Tests also reach directly into the records of the running site to
 * find ids or to prepare a state. The site therefore starts anew before each test.
 */
import { randomUUID } from 'node:crypto';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { PlanningContext, PlanRevisionPage } from '../../src/core/contracts/planning.ts';
import {
  MuffeSpliceAssignmentPage,
  MuffeSplicePlan,
  PlanValidation,
  PopSpliceAssignmentPage,
  PopSplicePlan,
} from '../../src/core/contracts/splicePlans.ts';
import { completeDraft } from '../changes/completeDraft.ts';
import { createRevision } from '../changes/createRevision.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import { type DemoSite, type Send, startDemoSite } from '../startDemoSite.ts';

let site: DemoSite;
let office: Send;
let crew: Send;
beforeEach(async () => {
  site = await startDemoSite('Birkenpark');
  office = await site.signIn('office');
  crew = await site.signIn('crew1');
});
afterEach(() => site.server.close());

const muffeId = (name: string) => findDemoRecord(site.project.muffen, 'designation', name).id;
const popId = (name: string) => findDemoRecord(site.project.pops, 'designation', name).id;
const cable = (name: string) => findDemoRecord(site.project.cables, 'cableDesignation', name);
/**
 * Tubes are numbered from 1 and the ids are indexed from 0, so tube 3 is at index 2.
 */
const tube = (name: string, number: number) => found(cable(name).tubeIds[number - 1]);
/**
 * This returns the live record and not a copy, so later requests show in it. It takes the first
 * match, and throws through `found` if there is none.
 */
const planOf = (ownerId: string, status: string) =>
  found([...site.project.plans.values()].find((plan) => plan.ownerId === ownerId && plan.status === status));

/** Returns a function for consecutive writes on a plan, which sends the version from the previous answer. */
function writer(path: string, start: number) {
  // The version lives in the closure and rises with each successful write. If the plan is changed
  // in any other way, this number is outdated and a new writer is needed.
  let version = start;
  return async (method: string, below: string, body: object = {}) => {
    const answer = await office(method, path + below, { version, ...body });
    // Each write has to raise the version by exactly one, whatever it changes.
    expect(answer).toMatchObject({ status: 200, body: { version: version + 1 } });
    version += 1;
    return answer.body;
  };
}

it('takes the plan of a Muffe from an empty draft through its approval to its withdrawal', async () => {
  const id = muffeId('M2');
  // The demo already has a draft here. Without removing it, a new one would be refused with
  // `PLAN_DRAFT_EXISTS`.
  site.project.plans.delete(planOf(id, 'DRAFT').id);
  const detailed = async () => (await crew('GET', `/muffen/${id}`)).body.detailedSplicing;
  expect(await detailed()).toBe(false);
  const draft = MuffeSplicePlan.parse((await office('POST', `/muffen/${id}/splice-plans`, {})).body);
  expect(draft).toMatchObject({ status: 'DRAFT', revision: 1, planComplete: false, cables: [] });
  expect(await detailed()).toBe(true);

  const path = `/splice-plans/${draft.id}`;
  const validate = async () => PlanValidation.parse((await office('GET', `${path}/validation`)).body);
  let write = writer(path, draft.version);
  expect((await validate()).errors).toContain('NO_CABLES');
  await write('PUT', `/cables/${cable('C4').id}`, { role: 'INCOMING' });
  await write('PUT', `/cables/${cable('C5').id}`, { role: 'INCOMING' });
  // The same request that adds a cable also changes its role. C5 has to be outgoing before its
  // tubes can be targets of the pairs below.
  await write('PUT', `/cables/${cable('C5').id}`, { role: 'OUTGOING' });
  // Tube 1 of C4 goes to tube 1 of C5, and tube 2 to tube 2.
  const pairs = [1, 2].map((n) => ({ sourceTubeId: tube('C4', n), targetTubeId: tube('C5', n) }));
  const { version } = await write('POST', '/assignments', { pairs, deriveDependencies: true });
  const [, second] = planOf(id, 'DRAFT').assignments;
  // The version before the last write is sent first, to show that dependencies are protected by
  // the plan's version as well.
  const dependency = { version: version - 1, requiresKvzReady: false };
  const setDependency = (body: object) => office('PATCH', `/work/dependencies/${second?.id}`, body);
  expect((await setDependency(dependency)).body.code).toBe('STALE_WRITE');
  expect((await setDependency({ ...dependency, version })).body.version).toBe(version + 1);
  // The dependency was changed without the writer and raised the version by one, so the next
  // writes start from there.
  write = writer(path, version + 1);
  const free = await crew('GET', `${path}/tubes?connectionId=${cable('C4').id}&state=UNASSIGNED`);
  const numbers: number[] = free.body.items.map(({ number }: { number: number }) => number);
  // C4 has eight tubes, and the pairs use the first two.
  expect(numbers).toEqual([3, 4, 5, 6, 7, 8]);
  await write('POST', '/reserves', { tubeIds: numbers.map((n) => tube('C4', n)) });
  // Together with the six tubes of C4 this makes the eight reserves expected below. No tube is
  // then left unallocated, and only the confirmation is missing.
  await write('POST', '/reserves', { tubeIds: [tube('C5', 3), tube('C5', 4)] });
  expect((await validate()).errors).toEqual(['DISTRIBUTION_UNCONFIRMED']);
  await write('PATCH', '', { note: 'Nord', distributionConfirmed: true });
  // The token has to come from a validation after the last change, because the approval accepts
  // only the state it was issued for.
  const seen = await validate();
  expect(seen).toMatchObject({ valid: true, required: 2, unallocated: 0, replacement: false });

  const context = PlanningContext.parse((await crew('GET', `/planning/context/${draft.id}`)).body);
  // C7 is listed although the draft doesn't use it. Only C4 and C5 have roles, hence two roles for
  // three cables.
  expect(context.cables.map(({ cableDesignation }) => cableDesignation)).toEqual(['C4', 'C5', 'C7']);
  expect([context.roles.length, context.reserves.length]).toEqual([2, 8]);

  const approved = await write('POST', '/approve', { validationToken: seen.validationToken });
  expect(MuffeSplicePlan.parse(approved)).toMatchObject({ active: true, planComplete: true, required: 2 });
  const list = await crew('GET', `${path}/assignments?remaining=true`);
  const { items, planVersion } = MuffeSpliceAssignmentPage.parse(list.body);
  expect(planVersion).toBe(approved.version);
  // Both splices were created with derived dependencies, but the second had its own switched off
  // above.
  expect(items).toMatchObject([
    { source: { number: 1, cableLabel: 'C4' }, target: { cableLabel: 'C5' }, requiresKvzReady: true },
    { requiresKvzReady: false },
  ]);
  const progress = `/splice-assignments/${items[0]?.id}/progress`;
  // This is the splice's own version, which starts at 0 and is independent of the plan's.
  expect(await crew('PATCH', progress, { version: 0, completed: true })).toMatchObject({ status: 200 });
  expect((await crew('GET', `${path}/assignments?remaining=true`)).body.total).toBe(1);

  expect(await write('POST', '/withdraw', { confirmed: true })).toMatchObject({ status: 'SUPERSEDED' });
  // The version is right, as the first tick raised it from 0 to 1. The refusal is therefore due to
  // the withdrawn plan alone.
  expect(await crew('PATCH', progress, { version: 1, completed: false })).toMatchObject({
    body: { code: 'PLAN_NOT_ACTIVE' },
  });
  await office('POST', `/muffen/${id}/splice-plans`, {});
  const revisions = PlanRevisionPage.parse((await crew('GET', `/muffen/${id}/splice-plans`)).body);
  // Revisions are listed with the newest first, and the number goes on from the withdrawn plan.
  expect(revisions.items).toMatchObject([
    { revision: 2, status: 'DRAFT' },
    { revision: 1, active: false },
  ]);
});

it('accepts the splices of a POP in both formats, and applies each request once', async () => {
  const draft = planOf(popId('P1'), 'DRAFT');
  const path = `/pop-splice-plans/${draft.id}`;
  const evs = found([...site.project.evs.values()].find((unit) => unit.popId === draft.ownerId));
  const position = { evsId: evs.id, cassetteId: found(evs.cassettes[0]).id };
  const count = draft.assignments.length;
  // In the short format a row holds the tube, the EVS, the cassette and the position, in this
  // order. Null leaves a place undecided, so the first row has none and the second stops at the
  // cassette.
  const rows = {
    version: draft.version,
    requestId: randomUUID(),
    rows: [
      [tube('C1', 20), null, null, null],
      [tube('C1', 21), position.evsId, position.cassetteId, null],
    ],
  };
  const first = PopSplicePlan.parse((await office('POST', `${path}/assignments`, rows)).body);
  // The repeated request carries an outdated version by now, but its `requestId` is known. It gets
  // the same version back and adds no rows, which the next line confirms.
  expect((await office('POST', `${path}/assignments`, rows)).body.version).toBe(first.version);
  expect(draft.assignments).toHaveLength(count + 2);

  const source = { documentId: null, page: null, reference: 'Blatt 4', revisionId: null };
  // The long format names each member, and can add a note, a source and the versions of the EVS on
  // which the request relies.
  const full = {
    version: first.version,
    requestId: randomUUID(),
    assignments: [
      {
        sourceTubeId: tube('C1', 22),
        evsId: null,
        cassetteId: null,
        positionId: null,
        note: 'Prüfen',
        source,
      },
    ],
    expectedEvsVersions: [{ evsId: evs.id, version: evs.version }],
  };
  // One version ahead of the real one, so the EVS doesn't match although the plan's version does.
  const changed = { ...full, expectedEvsVersions: [{ evsId: evs.id, version: evs.version + 1 }] };
  expect(await office('POST', `${path}/assignments`, changed)).toMatchObject({
    body: { code: 'STALE_WRITE' },
  });
  // This has the same `requestId` as the refused request and still succeeds, so a refusal doesn't
  // use up the id.
  expect(await office('POST', `${path}/assignments`, full)).toMatchObject({ status: 200 });
  // The search text joins cable and tube number and is in lower case, so matching can't depend on
  // capitals.
  const list = await crew('GET', `${path}/assignments?search=${encodeURIComponent('c1 · hk-bd 22')}`);
  expect(PopSpliceAssignmentPage.parse(list.body).items).toMatchObject([
    { note: 'Prüfen', needsClarification: true, source: { sourceReference: 'Blatt 4' } },
  ]);
});

/**
 * Names that start with P belong to POPs, all others to Muffen.
 */
const draftOf = (owner: string) => planOf(owner.startsWith('P') ? popId(owner) : muffeId(owner), 'DRAFT');
const evsAt = (owner: string) =>
  found([...site.project.evs.values()].find((unit) => unit.popId === popId(owner)));

// Paths and bodies are functions because the table is evaluated before any site exists, while the
// ids are only known once `beforeEach` has run. Each row breaks one rule. For example,
// `INVALID_TUBE_MAPPING` is provoked by a pair that runs from C5 to C4, against the roles of the
// cables, and `TUBE_ALREADY_ALLOCATED` by two pairs of one request that both start at tube 1 of
// C4.
it.each<[code: string, method: string, path: () => string, body: () => object]>([
  ['STALE_WRITE', 'PATCH', () => `/splice-plans/${draftOf('M2').id}`, () => ({ version: 9, note: null })],
  [
    'PLAN_IMMUTABLE',
    'PATCH',
    () => `/splice-plans/${planOf(muffeId('M1'), 'APPROVED').id}`,
    () => ({ version: 1, note: null }),
  ],
  ['PLAN_DRAFT_EXISTS', 'POST', () => `/muffen/${muffeId('M2')}/splice-plans`, () => ({})],
  ['CREATE_PLAN_REVISION', 'POST', () => `/muffen/${muffeId('M1')}/splice-plans`, () => ({})],
  [
    'CABLE_UNAVAILABLE',
    'PUT',
    () => `/splice-plans/${draftOf('M2').id}/cables/${cable('C1').id}`,
    () => ({ version: 0, role: 'INCOMING' }),
  ],
  [
    'VALIDATION_ERROR',
    'PUT',
    () => `/splice-plans/${draftOf('M2').id}/cables/${cable('C7').id}`,
    () => ({ version: 0 }),
  ],
  [
    'INVALID_TUBE_MAPPING',
    'POST',
    () => `/splice-plans/${draftOf('M2').id}/assignments`,
    () => ({ version: 0, pairs: [{ sourceTubeId: tube('C5', 1), targetTubeId: tube('C4', 1) }] }),
  ],
  [
    'TUBE_ALREADY_ALLOCATED',
    'POST',
    () => `/splice-plans/${draftOf('M2').id}/assignments`,
    () => ({
      version: 0,
      pairs: [1, 2].map((n) => ({ sourceTubeId: tube('C4', 1), targetTubeId: tube('C5', n) })),
    }),
  ],
  [
    'TUBE_ALREADY_ALLOCATED',
    'POST',
    () => `/pop-splice-plans/${draftOf('P1').id}/reserves`,
    () => ({ version: draftOf('P1').version, tubeIds: [tube('C1', 8), tube('C1', 7)] }),
  ],
  [
    'INVALID_TUBE_MAPPING',
    'POST',
    () => `/pop-splice-plans/${draftOf('P1').id}/reserves`,
    () => ({ version: draftOf('P1').version, tubeIds: [tube('C6', 1)] }),
  ],
  ...(['P1', 'P2'] as const).map((owner): [string, string, () => string, () => object] => [
    owner === 'P1' ? 'EVS_POSITION_OCCUPIED' : 'INVALID_EVS_POSITION',
    'POST',
    () => `/pop-splice-plans/${draftOf('P1').id}/assignments`,
    () => {
      // Both cases address the draft of P1 and differ only in whose EVS they name. The first
      // position at P1 is already taken, and an EVS of P2 can't be used in a plan of P1 at all.
      const { id, cassettes } = evsAt(owner);
      const [cassette] = cassettes;
      const row = [tube('C1', 30), id, cassette?.id, cassette?.positions[0]?.id];
      return { version: draftOf('P1').version, requestId: randomUUID(), rows: [row] };
    },
  ]),
  [
    'PLAN_NOT_ACTIVE',
    'POST',
    () => `/pop-splice-plans/${draftOf('P1').id}/withdraw`,
    () => ({ version: 0, confirmed: true }),
  ],
  ['NOT_FOUND', 'PATCH', () => `/splice-plans/${draftOf('P1').id}`, () => ({ version: 0, note: null })],
])('answers %s to an invalid %s request, and writes nothing', async (code, method, path, body) => {
  // A deep copy is needed, since the server changes the records in place. Comparing the whole
  // project also catches a write that was begun before the refusal.
  const before = structuredClone(site.project);
  // `toEqual` is strict about members here: the answer contains the code and nothing else.
  expect((await office(method, path(), body())).body).toEqual({ code });
  expect(site.project).toEqual(before);
});

/** Creates a complete revision of the plan at M1, where two splices are completed. */
function reviseM1() {
  const { store } = site.server;
  const change = store.changeBy(findDemoRecord(store.records.users, 'login', 'office'));
  const active = planOf(muffeId('M1'), 'APPROVED');
  // The draft is prepared by direct calls on the site's records instead of requests.
  // `completeDraft` brings it to a state that passes validation, so tests can start right before
  // the approval.
  const draft = createRevision(site.project, change, active);
  completeDraft(site.project, draft);
  const path = `/splice-plans/${draft.id}`;
  const validate = async () => PlanValidation.parse((await office('GET', `${path}/validation`)).body);
  return { active, draft, path, validate };
}

it('approves only the state that was validated, after the user has confirmed the effects on completed work', async () => {
  const { active, draft, path, validate } = reviseM1();
  // This token is taken before the progress changes below, and has to be worthless after them.
  const { validationToken: former } = await validate();
  // The splice at index 1 is skipped and stays completed throughout.
  const [done, , open] = active.assignments;
  // One splice is reopened and another completed, so the number of completed splices is two before
  // and after. A token that depended only on that number would still be accepted.
  for (const [splice, completed] of [
    [done, false],
    [open, true],
  ] as const) {
    const { id, progress } = found(splice);
    await crew('PATCH', `/splice-assignments/${id}/progress`, { version: progress.version, completed });
  }
  // This token covers the new progress, and the approvals below use it unless they override it.
  const { validationToken, completedResetCount } = await validate();
  expect(completedResetCount).toBe(2);
  // The new cable isn't part of the draft, so the approved plan must be reviewed again.
  const connection = {
    targetType: 'KVZ',
    targetId: findDemoRecord(site.project.kvz, 'number', 'KVz 105').id,
  };
  await office('POST', `/muffen/${muffeId('M1')}/connections`, { ...connection, lineIdentifier: 'L-105' });

  // The draft's version is read at each call. Members of `body` come last, so a case can replace
  // the token.
  const approve = (body: object) =>
    office('POST', `${path}/approve`, { version: draft.version, validationToken, ...body });
  const confirmed = { confirmReplacement: true, acknowledgeCompletedChanges: true };
  // The refusals come in a fixed order: an outdated token first, then the missing consent to
  // replace the plan, then the missing consent to the effects on completed work. Each step
  // supplies what the former lacked.
  expect((await approve({ ...confirmed, validationToken: former })).body.code).toBe('STALE_WRITE');
  expect((await approve({})).body.code).toBe('PLAN_REPLACEMENT_CONFIRMATION_REQUIRED');
  const replaced = await approve({ confirmReplacement: true });
  expect(replaced.body.code).toBe('COMPLETED_WORK_CONFIRMATION_REQUIRED');
  // The record is changed directly, without raising its version, so the token stays valid and only
  // this rule can refuse. Even full confirmation isn't enough for such a draft.
  draft.technicalChangeId = randomUUID();
  expect((await approve(confirmed)).body.code).toBe('COORDINATED_CHANGE_REQUIRED');
  draft.technicalChangeId = null;
  // Carrying over keeps the completed splices of the former plan, which is why `completed` is 2
  // and not 0 after the approval.
  const carried = { ...confirmed, carryUnchanged: true, carryReason: 'Wie geplant gespleißt' };
  const { body } = await approve(carried);
  // The approval succeeds although a cable was added after the validation, and `topologyFresh`
  // reports that difference.
  expect(body).toMatchObject({ active: true, completed: 2, topologyFresh: false });
  expect(active.status).toBe('SUPERSEDED');
});

it('requires the distribution of a draft to be confirmed again if the former plan was withdrawn', async () => {
  const { active, draft, path, validate } = reviseM1();
  expect((await validate()).valid).toBe(true);
  // The draft was created as a successor of this plan, so withdrawing it takes away the basis of a
  // draft that was valid a moment ago.
  await office('POST', `/splice-plans/${active.id}/withdraw`, { version: active.version, confirmed: true });
  expect((await validate()).errors).toEqual(['DISTRIBUTION_UNCONFIRMED', 'ACTIVE_PLAN_CHANGED']);
  // One confirmation settles both errors. No plan is in force any more, so the approval would no
  // longer be a replacement.
  await office('PATCH', path, { version: draft.version, distributionConfirmed: true });
  expect(await validate()).toMatchObject({ valid: true, replacement: false });
});
