/*
 * Takes cable changes through preview, stage, apply and cancel on a demo site, and checks what
 * happens to cables, plans and completed splices on the way. Most tests call stage, which returns
 * the prepared change, then completeDrafts, since a change with incomplete drafts is refused, then
 * preview for a token, and last apply with that token. The helpers send requests but also read and
 * alter the site's records directly, which shows effects that an answer doesn't contain and
 * creates situations without a request of their own.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { PlanningContext } from '../../src/core/contracts/planning.ts';
import {
  MuffeSpliceAssignmentPage,
  MuffeSplicePlan,
  PlanValidation,
} from '../../src/core/contracts/splicePlans.ts';
import {
  ChangePreview,
  TechnicalChange,
  TopologyPreview,
} from '../../src/core/contracts/technicalChanges.ts';
import { completeDraft } from '../changes/completeDraft.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import { findActivePlan } from '../records/findPlan.ts';
import type { PlanRecord } from '../records/plans.ts';
import { type DemoSite, type Send, startDemoSite } from '../startDemoSite.ts';
import { drumsInStock } from '../views/drumViews.ts';

let site: DemoSite;
let office: Send;
let crew: Send;
// Each test needs its own site, because a change that is left staged would block later changes to
// the same cable. The technical change requests are admin-only, so they are sent as office, while
// progress is reported as crew1.
beforeEach(async () => {
  site = await startDemoSite('Gartenstadt');
  office = await site.signIn('office');
  crew = await site.signIn('crew1');
});
afterEach(() => site.server.close());

/**
 * These three look up the record on each call instead of keeping it, because applying a change
 * puts other records in place: planAt('M1') gives a different plan before and after.
 */
const closure = (name: string) => findDemoRecord(site.project.muffen, 'designation', name);
const cableNamed = (name: string) => findDemoRecord(site.project.cables, 'cableDesignation', name);
const planAt = (name: string) => found(findActivePlan(site.project, closure(name).id));

/** The input for moving a cable's end from M2 to M5. Its other end stays at M1. */
function newRun(changes: object = {}) {
  // The changes are spread last and replace whole fields. A test that passes b must therefore give
  // the complete end, with type, id and microductId.
  const end = (name: string) => ({ type: 'MUFFE', id: closure(name).id, microductId: null });
  return {
    version: cableNamed('VK 1 Gartenweg').version,
    mode: 'CORRECT',
    a: end('M1'),
    b: end('M5'),
    reason: 'Endet in M5',
    newRole: 'INCOMING',
    reserveNewEnds: true,
    swapSides: false,
    orientationConfirmed: false,
    ...changes,
  };
}

/**
 * Previews a change and then stages it. The token belongs to the previewed input, so the input is
 * built once and sent twice, the second time with only the token and the confirmation added. A
 * refused staging fails here, because its answer isn't a TechnicalChange.
 */
async function stage(changes: object = {}, cable = 'VK 1 Gartenweg'): Promise<TechnicalChange> {
  const path = `/cables/${cableNamed(cable).id}/topology`;
  const input = newRun(changes);
  const preview = TopologyPreview.parse((await office('POST', `${path}/preview`, input)).body);
  const { token } = preview;
  const answer = await office('POST', `${path}/stage`, { ...input, token, confirmed: true });
  return TechnicalChange.parse(answer.body);
}

/**
 * The answer only describes the drafts, so the records to complete are looked up by their ids.
 */
function completeDrafts({ plans }: TechnicalChange): void {
  for (const { id } of plans) completeDraft(site.project, found(site.project.plans.get(id)));
}

/**
 * The token in the result belongs to this change at this version, so apply must be called with the
 * same change object.
 */
async function preview({ id, version }: TechnicalChange): Promise<ChangePreview> {
  return ChangePreview.parse((await office('POST', `/technical-changes/${id}/preview`, { version })).body);
}

/**
 * Giving a carryReason also turns carrying on. Without it carryUnchanged is false, and completed
 * splices start again as open ones.
 */
function apply({ id, version }: TechnicalChange, { token }: ChangePreview, carryReason?: string) {
  const carrying = { carryUnchanged: carryReason !== undefined, carryReason };
  return office('POST', `/technical-changes/${id}/apply`, { version, token, confirmed: true, ...carrying });
}

/**
 * Completes the first open splice in the plan's order. The version sent is that of the splice's
 * own progress, not that of the plan.
 */
function finishNext(plan: PlanRecord) {
  const splice = found(plan.assignments.find(({ progress }) => !progress.completed));
  const body = { completed: true, version: splice.progress.version };
  return crew('PATCH', `/splice-assignments/${splice.id}/progress`, body);
}

const countCompleted = (plan: PlanRecord) =>
  plan.assignments.filter(({ progress }) => progress.completed).length;

it('keeps the cable and its plans until all drafts are applied, then carries over completed unchanged splices', async () => {
  // Keeps the records themselves, so that their status can still be read once new revisions have
  // taken their place.
  const [plan1, plan2] = [planAt('M1'), planAt('M2')];
  const staged = await stage();
  expect(staged.plans.map(({ muffeId }) => muffeId)).toEqual([plan1.ownerId, plan2.ownerId]);
  expect([planAt('M1'), planAt('M2')]).toEqual([plan1, plan2]);
  // The second end is the one that moves. Staging leaves it at M2; it reaches M5 only when the
  // change is applied.
  expect(cableNamed('VK 1 Gartenweg').ends[1].point.id).toBe(closure('M2').id);
  // A crew can go on working by the active plan while a change is staged. This brings M1 to two
  // completed splices, the number carried over below.
  expect(await finishNext(plan1)).toMatchObject({ status: 200 });

  const incomplete = await preview(staged);
  expect(incomplete.valid).toBe(false);
  // An invalid preview also returns a token, but applying with it is refused while the drafts are
  // incomplete.
  expect(await apply(staged, incomplete)).toMatchObject({ status: 409, body: { code: 'PLAN_INVALID' } });

  completeDrafts(staged);
  const ready = await preview(staged);
  // The cable keeps its end at M1, so the three splices there are unchanged, two of them
  // completed. It leaves M2, where three splices are removed and a completed one is affected, so
  // nothing can be carried over there.
  expect(ready).toMatchObject({
    valid: true,
    plans: [
      { errors: [], comparison: { unchanged: 3, unchangedCompleted: 2, removed: 0 } },
      { errors: [], comparison: { unchanged: 0, changedCompleted: 1, removed: 3 } },
    ],
  });
  expect(await apply(staged, ready, 'Gleiche Tuben')).toMatchObject({
    status: 200,
    body: { state: 'APPLIED' },
  });
  expect([plan1.status, plan2.status]).toEqual(['SUPERSEDED', 'SUPERSEDED']);
  expect(planAt('M1').assignments[0]?.progress).toMatchObject({
    completed: true,
    completionSource: 'CARRIED',
    carriedFrom: { planId: plan1.id, reason: 'Gleiche Tuben' },
  });
  // Both completed splices at M1 survive, while the new plan at M2 starts without a completed one.
  expect([countCompleted(planAt('M1')), countCompleted(planAt('M2'))]).toEqual([2, 0]);
  const cable = cableNamed('VK 1 Gartenweg');
  expect(cable.ends[1].point.id).toBe(closure('M5').id);
  const isDirection = ({ cableId }: { readonly cableId: string }) => cableId === cable.id;
  // The cable's direction has to follow its end: it disappears from the works of M2 and appears in
  // those of M5.
  expect(['M1', 'M2', 'M5'].map((name) => closure(name).works.some(isDirection))).toEqual([
    true,
    false,
    true,
  ]);
});

it('resets all splices unless the user carries over unchanged ones', async () => {
  const staged = await stage();
  completeDrafts(staged);
  await apply(staged, await preview(staged));
  // The demo plan at M1 starts with one completed splice, so 0 shows that it was reset. Had it
  // been carried over, the count would be 1.
  expect(countCompleted(planAt('M1'))).toBe(0);
});

it('refuses to apply a change if a splice was completed after the preview', async () => {
  const staged = await stage();
  completeDrafts(staged);
  const ready = await preview(staged);
  const plan = planAt('M1');
  // This completes a splice behind the back of the preview. The staged change itself keeps its
  // version, as its reuse below shows, so the refusal has to come from comparing the token with
  // the current state.
  await finishNext(plan);
  expect(await apply(staged, ready, 'Gleiche Tuben')).toMatchObject({
    status: 409,
    body: { code: 'STALE_WRITE' },
  });
  // The comparison is by identity: the refused attempt must not have put a new revision in place.
  expect(planAt('M1')).toBe(plan);
  // A new preview of the same staged change is enough to go on; it needn't be staged again. The
  // splice completed in between is then carried over too, which makes two.
  expect(await apply(staged, await preview(staged), 'Gleiche Tuben')).toMatchObject({ status: 200 });
  expect(countCompleted(planAt('M1'))).toBe(2);
});

it('replaces a cable, which earlier plans still show', async () => {
  // This reference outlives the replacement, so the old cable's values can still be compared after
  // it has left the project.
  const old = cableNamed('VK 1 Gartenweg');
  const company = found(site.server.store.records.companies.get(site.project.companyId));
  old.cableDrumId = findDemoRecord(company.drums, 'drumNumber', 'DR-96-01').id;
  // The markers 100 and 250 lie 150 apart, which gives the cable a length taken from the drum. The
  // usage is read before the change to compare it with the usage afterwards.
  [old.ends[0].marker, old.ends[1].marker] = [100, 250];
  const before = drumsInStock(site.server.store, company, null);
  const end = { type: 'MUFFE', id: closure('M2').id, microductId: null };
  const staged = await stage({ mode: 'REPLACE', b: end, replacementDesignation: 'VK 1 neu' });
  // At this point the drafts refer to a cable that isn't among the project's cables yet, so
  // reading them must not depend on finding it there.
  await readPlans();
  expect(
    [...site.project.cables.values()].some(({ cableDesignation }) => cableDesignation === 'VK 1 neu'),
  ).toBe(false);
  completeDrafts(staged);
  expect(await apply(staged, await preview(staged), 'Gleiche Tuben')).toMatchObject({ status: 200 });
  const laid = cableNamed('VK 1 neu');
  expect(laid).toMatchObject({ lineIdentifier: old.lineIdentifier, rezizCount: old.rezizCount });
  expect(site.project.cables.has(old.id)).toBe(false);
  // The new cable takes the place of the old one in the plan, with the role that newRun asks for.
  expect(planAt('M2').cables).toContainEqual({ cableId: laid.id, role: 'INCOMING' });
  const after = drumsInStock(site.server.store, company, null);
  // The used meters must stay the same. They would fall if the old cable's usage were lost with
  // it, and rise if both cables were counted.
  expect(after.map(({ usedMeters }) => usedMeters)).toEqual(before.map(({ usedMeters }) => usedMeters));
  const usages = after.flatMap((drum) => drum.usages);
  // The usage keeps the name of the cable that was cut from the drum but points to the cable that
  // is now laid.
  expect(usages).toContainEqual(expect.objectContaining({ cableName: 'VK 1 Gartenweg', cableId: laid.id }));
  // Now it is the superseded plans that refer to a missing cable. The requests after this gather
  // cables and splices from the whole project, so they must cope with it as well.
  await readPlans();
  expect(await crew('GET', '/work')).toMatchObject({ status: 200 });
  expect(await crew('GET', '/planning/tasks')).toMatchObject({ status: 200 });
  expect(await office('GET', '/object-search/CableTube')).toMatchObject({ status: 200 });
});

/** Reads every revision, which must work even with a cable that isn't laid yet or was removed. */
async function readPlans() {
  for (const { id, status } of site.project.plans.values()) {
    MuffeSplicePlan.parse((await crew('GET', `/splice-plans/${id}`)).body);
    MuffeSpliceAssignmentPage.parse((await crew('GET', `/splice-plans/${id}/assignments`)).body);
    PlanningContext.parse((await crew('GET', `/planning/context/${id}`)).body);
    const validation = await crew('GET', `/splice-plans/${id}/validation`);
    // Only a draft can be validated; for a plan with another status the request must answer
    // PLAN_IMMUTABLE.
    if (status === 'DRAFT') PlanValidation.parse(validation.body);
    else expect(validation.body.code).toBe('PLAN_IMMUTABLE');
  }
}

it('refuses to remove anything that the change needs, and keeps a duct that a crew records in the meantime', async () => {
  const { id: muffeId, schachtId } = closure('M5');
  const input = { designation: 'MRV 1', ductCount: 1, diameter: 10 };
  const locations = [{ type: 'SCHACHT', id: schachtId }];
  const bundle = found(
    site.project.bundles.get((await office('POST', '/bundles', { ...input, locations })).body.id),
  );
  // The staged run ends in this duct, which exists at M5 only through the bundle's single
  // location. Removing that location would leave the change without its duct.
  const microductId = found(bundle.ducts[0]).id;
  const staged = await stage({ b: { type: 'MUFFE', id: muffeId, microductId } });
  const place = `/bundles/${bundle.id}/locations/${bundle.locations[0]?.id}`;
  expect(await office('DELETE', place, { version: bundle.version })).toMatchObject({
    status: 409,
    body: { code: 'BUNDLE_LOCATION_IN_USE' },
  });
  const cable = cableNamed('VK 1 Gartenweg');
  const plan = planAt('M2');
  const withdrawal = { version: plan.version, confirmed: true };
  expect(await office('POST', `/splice-plans/${plan.id}/withdraw`, withdrawal)).toMatchObject({
    status: 409,
    body: { code: 'TECHNICAL_CHANGE_EXISTS' },
  });
  const removal = await office('DELETE', `/connections/${cable.id}`, { version: cable.version });
  expect(removal).toMatchObject({ status: 409, body: { code: 'TECHNICAL_CHANGE_EXISTS' } });

  // Set on the record directly, at the end that stays at M1. The staged run has null for the duct
  // there, and applying it must not overwrite the duct recorded since.
  cable.ends[0].microductId = 'a duct';
  completeDrafts(staged);
  expect(await apply(staged, await preview(staged))).toMatchObject({ status: 200 });
  expect(cable.ends.map((end) => end.microductId)).toEqual(['a duct', microductId]);
});

it('includes a plan that is approved after the change was prepared', async () => {
  const pop = findDemoRecord(site.project.pops, 'designation', 'PoP Garten');
  const a = { type: 'POP', id: pop.id, microductId: null };
  const b = { type: 'MUFFE', id: closure('M1').id, microductId: null };
  const replacement = { mode: 'REPLACE', a, b, replacementDesignation: 'HK 1 neu' };
  const staged = await stage(replacement, 'HK 1 Gartenweg');
  // Only M1 has an active plan so far. The plan of the PoP is created and approved below, while
  // the change is already staged.
  expect(staged.plans).toHaveLength(1);

  const { id } = (await office('POST', `/pops/${pop.id}/splice-plans`, {})).body;
  const plan = found(site.project.plans.get(id));
  for (const name of ['HK 1 Gartenweg', 'HK 2 Gartenweg']) {
    const path = `/pop-splice-plans/${id}/cables/${cableNamed(name).id}`;
    // The plan is the live record, so each request sends the version that is current after the one
    // before.
    await office('PUT', path, { version: plan.version });
  }
  completeDraft(site.project, plan);
  // The token is fetched after the draft is completed, because it has to stand for the state that
  // gets approved.
  const { validationToken } = (await office('GET', `/pop-splice-plans/${id}/validation`)).body;
  const approval = { version: plan.version, validationToken };
  expect(await office('POST', `/pop-splice-plans/${id}/approve`, approval)).toMatchObject({ status: 200 });

  // The change is read again because staged still lists a single plan. The draft for the PoP must
  // be completed too before the change can be applied.
  const joined = TechnicalChange.parse((await office('GET', `/technical-changes/${staged.id}`)).body);
  expect(joined.plans.map(({ popId }) => popId)).toEqual([undefined, pop.id]);
  completeDrafts(joined);
  expect(await apply(joined, await preview(joined))).toMatchObject({ status: 200 });
  const planned = findActivePlan(site.project, pop.id)?.cables.map(({ cableId }) => cableId);
  // HK 1 was added to the plan before HK 2, but its replacement comes last.
  expect(planned).toEqual([cableNamed('HK 2 Gartenweg').id, cableNamed('HK 1 neu').id]);
});

it('leaves cables and plans unchanged when a change is cancelled', async () => {
  // A deep copy is needed here: the live maps would change along with the project, and the
  // comparison below would pass whatever happened.
  const { cables, plans, tubes, muffen } = structuredClone(site.project);
  const staged = await stage({ mode: 'REPLACE', replacementDesignation: 'VK 1 neu' });
  const body = { version: staged.version, confirmed: true, reason: 'Doch nicht' };
  const cancelled = await office('POST', `/technical-changes/${staged.id}/cancel`, body);
  expect(cancelled).toMatchObject({ status: 200, body: { state: 'CANCELLED', plans: [] } });
  expect(site.project).toMatchObject({ cables, plans, tubes, muffen });
  // Staging again proves that the cancelled change no longer blocks the cable.
  await stage();
});

it('reports the existing change if its preparation is repeated after a lost answer', async () => {
  const path = `/cables/${cableNamed('VK 1 Gartenweg').id}/topology`;
  const input = newRun();
  const { token } = (await office('POST', `${path}/preview`, input)).body;
  await office('POST', `${path}/stage`, { ...input, token, confirmed: true });
  // The repeated request carries the same token as the first. The answer must name the existing
  // change as the reason, so that the user can tell that the lost request had worked.
  const again = await office('POST', `${path}/stage`, { ...input, token, confirmed: true });
  expect(again).toMatchObject({ status: 409, body: { code: 'TECHNICAL_CHANGE_EXISTS' } });
  // A preview doesn't refuse; it lists the conflict in its answer.
  expect((await office('POST', `${path}/preview`, input)).body.conflicts).toEqual([
    'TECHNICAL_CHANGE_EXISTS',
  ]);
});

describe('shows in the preview of a new route the conflict', () => {
  // The changes are functions because this table is built before beforeEach has started a site,
  // when no closure can be looked up yet. Each case alters newRun in one respect: both ends at M1,
  // the present route M1 to M2 again, an end at M4, swapped sides without confirmation, or a duct
  // that isn't at M5.
  it.each<[code: string, changes: () => object]>([
    ['SELF_CONNECTION', () => ({ b: newRun().a })],
    ['VALIDATION_ERROR', () => ({ b: { ...newRun().b, id: closure('M2').id } })],
    ['PLAN_DRAFT_EXISTS', () => ({ b: { ...newRun().b, id: closure('M4').id } })],
    [
      'ORIENTATION_CONFIRMATION_REQUIRED',
      () => ({ a: { ...newRun().a, id: closure('M2').id }, b: newRun().a, swapSides: true }),
    ],
    [
      'DUCT_WRONG_LOCATION',
      () => ({ b: { ...newRun().b, microductId: '11111111-1111-4111-8111-111111111111' } }),
    ],
  ])('%s', async (code, changes) => {
    const path = `/cables/${cableNamed('VK 1 Gartenweg').id}/topology/preview`;
    // The whole list is compared, so a case also fails if its input causes a second conflict.
    expect((await office('POST', path, newRun(changes()))).body.conflicts).toEqual([code]);
  });
});

it('provides a technical change in the demo company that is ready to be applied', async () => {
  // The list starts with the newest change. Its drafts must already be complete, as nothing is
  // completed here before the preview.
  const [staged] = (await office('GET', '/technical-changes')).body.items;
  expect(await preview(TechnicalChange.parse(staged))).toMatchObject({ valid: true });
});
