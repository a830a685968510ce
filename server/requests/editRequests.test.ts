/*
 * Tests the two ways to correct an object. Simple fields are patched directly, while technical
 * changes are first previewed and then applied with the token from that preview. The helpers find
 * demo records by name, and preview bundles the steps of the second way. Tests also change records
 * directly to set up a state or to imitate another user's edit. Later tests cover corrections that
 * wait for a plan's approval, and splice proposals.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { ObjectEditInfo, TechnicalPreview } from '../../src/core/contracts/editing.ts';
import type { EntityKind } from '../../src/core/contracts/enumerations.ts';
import { approvePlan } from '../changes/approvePlan.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { validatePlan } from '../plans/validatePlan.ts';
import { found } from '../Refusal.ts';
import type { ProjectRecord } from '../records/project.ts';
import { type DemoSite, type Send, startDemoSite } from '../startDemoSite.ts';

let site: DemoSite;
let office: Send;
let crew: Send;
// Each test gets a new site, because many of them rename objects, delete plans or change records
// in place.
beforeEach(async () => {
  site = await startDemoSite();
  office = await site.signIn('office');
  crew = await site.signIn('crew1');
});
afterEach(() => site.server.close());

/**
 * Finds one demo object for each kind. These are functions because the site doesn't exist yet when
 * the module is loaded.
 */
const findObject: Partial<Record<EntityKind, (project: ProjectRecord) => { readonly id: string }>> = {
  Project: (project) => project,
  Kvz: ({ kvz }) => findDemoRecord(kvz, 'number', 'KVz 1'),
  Schacht: ({ schachts }) => findDemoRecord(schachts, 'number', 'S1'),
  Muffe: ({ muffen }) => findDemoRecord(muffen, 'designation', 'M1'),
  Pop: ({ pops }) => findDemoRecord(pops, 'designation', 'PoP Aue'),
  Evs: ({ evs }) => findDemoRecord(evs, 'number', 1),
  CableConnection: ({ cables }) => findDemoRecord(cables, 'cableDesignation', 'HK 1 Bahnhofstraße'),
  CableEnd: ({ cables }) => findDemoRecord(cables, 'cableDesignation', 'HK 1 Bahnhofstraße').ends[0],
  MicroductBundle: ({ bundles }) => findDemoRecord(bundles, 'designation', 'MRV 14 Aue'),
  Microduct: ({ bundles }) => found(findDemoRecord(bundles, 'designation', 'MRV 14 Aue').ducts[13]),
  CableTube: ({ tubes }) => findDemoRecord(tubes, 'number', 3),
  SplicePlan: ({ plans }) => findDemoRecord(plans, 'status', 'DRAFT'),
  SpliceAssignment: ({ plans }) => found(findDemoRecord(plans, 'status', 'DRAFT').assignments[0]),
};

function pathOf(kind: EntityKind): string {
  return `/edit/${kind}/${found(findObject[kind])(site.project).id}`;
}

// Each row has a change that must be accepted and one that must be refused. The refused ones are
// invalid values, such as a designation of 101 characters, or fields that can't be patched
// directly, such as the rezizCount of a cable.
it.each<[kind: EntityKind, changes: object, wrong?: object]>([
  ['Project', { locality: '', description: 'Zweiter Abschnitt' }, { name: '' }],
  ['Kvz', { address: 'Lindenallee 4', latitude: 52.1, longitude: 13.2 }, { latitude: null }],
  ['Schacht', { number: 'S1a', note: null }, { number: 7 }],
  ['Muffe', { designation: 'M1a' }, { designation: 'x'.repeat(101) }],
  ['Pop', { address: null }, { note: 4 }],
  ['Evs', { note: 'Unten links' }, { number: 9 }],
  ['CableConnection', { cableDesignation: 'HK 1a' }, { rezizCount: 12 }],
  ['CableEnd', { marker: 12.5, physicalLabelInstalled: true }, { marker: -1 }],
  ['MicroductBundle', { note: 'Im Gehweg' }, { designation: '' }],
  ['Microduct', { note: 'Verdreht' }, { identifier: 'x' }],
  ['CableTube', { designation: 'Reserve Nord' }, { number: 3 }],
  ['SplicePlan', { note: 'Mit der Gemeinde abgestimmt' }, { status: 'APPROVED' }],
])('corrects a %s, and logs the correction once', async (kind, changes, wrong = {}) => {
  const path = pathOf(kind);
  const read = ObjectEditInfo.parse((await office('GET', path)).body);
  const edit = { version: read.row.version, changes, sourceCorrection: true, reason: 'Vor Ort gesehen' };
  // The two refused requests come first and must leave the version alone. Otherwise the valid edit
  // below, which still names the version read at the start, would be stale.
  expect(await office('PATCH', path, { ...edit, changes: wrong })).toMatchObject({ status: 400 });
  expect(await crew('PATCH', path, edit)).toMatchObject({ status: 403 });
  const entries = site.project.activity.length;
  expect(await office('PATCH', path, edit)).toMatchObject({ status: 200 });
  expect(site.project.activity).toHaveLength(entries + 1);
  // The accepted edit raised the version, so sending it a second time is refused instead of being
  // logged twice.
  expect(await office('PATCH', path, edit)).toMatchObject({ body: { code: 'STALE_WRITE' } });

  // Read as crew, to show that employees see the correction and its history but can't edit.
  const { row, manual, history, canEdit } = ObjectEditInfo.parse((await crew('GET', path)).body);
  expect(row).toMatchObject(changes);
  expect(canEdit).toBe(false);
  const before = Object.fromEntries(Object.keys(changes).map((field) => [field, read.row[field]]));
  // The expectation is turned round on purpose: each field in the server's original must have the
  // value read before the edit. A field that wasn't part of the change would fail here.
  expect(before).toMatchObject(manual?.original ?? {});
  expect(history[0]).toMatchObject({
    action: 'MANUAL_METADATA_UPDATED',
    changes: { reason: 'Vor Ort gesehen', sourceCorrection: true, before: manual?.original },
  });
});

/**
 * These helpers look the record up at each call, so they return the live record of the current
 * test's site. Changing a result changes the project.
 */
const cable = (name: string) => findDemoRecord(site.project.cables, 'cableDesignation', name);
const bundle = () => findDemoRecord(site.project.bundles, 'designation', 'MRV 14 Aue');
const schacht = (number: string) => findDemoRecord(site.project.schachts, 'number', number);
const muffe = (designation: string) => findDemoRecord(site.project.muffen, 'designation', designation);
const evs = (number: number) => findDemoRecord(site.project.evs, 'number', number);
/**
 * An owner can have an approved plan and a draft at the same time, so the status is needed to tell
 * them apart.
 */
const planOf = (ownerId: string, status: string) =>
  found([...site.project.plans.values()].find((plan) => plan.ownerId === ownerId && plan.status === status));

/**
 * Asks for a preview as office, after checking that crew is refused. The returned apply repeats
 * the same input with the token and never reads the object again, so a change made in between has
 * to be noticed by the server. It can be called more than once.
 */
async function preview(kind: EntityKind, { id }: { readonly id: string }, changes: object) {
  const path = `/edit/${kind}/${id}`;
  const { row } = ObjectEditInfo.parse((await office('GET', path)).body);
  const input = { version: row.version, changes, reason: 'Aufmaß', sourceCorrection: false };
  expect(await crew('POST', `${path}/preview`, input)).toMatchObject({ status: 403 });
  const answer = TechnicalPreview.parse((await office('POST', `${path}/preview`, input)).body);
  const confirmation = { ...input, token: answer.token, confirmed: true };
  return { answer, apply: () => office('POST', `${path}/apply`, confirmation) };
}

// The rows hold functions because the table is built before any site has started. The demo bundle
// has 14 ducts: 13 would remove one, and 15 would add one without a marking. For the Evs, 2 is
// already taken, whereas 77 is free, so only the open draft blocks it.
it.each<[code: string, kind: EntityKind, find: () => { readonly id: string }, changes: () => object]>([
  ['BUNDLE_DECREASE_REQUIRES_REVIEW', 'MicroductBundle', bundle, () => ({ ductCount: 13 })],
  ['EXPLICIT_DUCT_MARKINGS_REQUIRED', 'MicroductBundle', bundle, () => ({ ductCount: 15 })],
  [
    'EXPLICIT_DUCT_MARKINGS_REQUIRED',
    'Microduct',
    () => found(bundle().ducts[13]),
    () => ({ identifier: 'Ring' }),
  ],
  ['CABLE_STRUCTURE_IN_USE', 'CableConnection', () => cable('VK 2 Lindenallee'), () => ({ rezizCount: 96 })],
  [
    'COMPLETED_CABLE_STRUCTURE',
    'CableConnection',
    () => cable('VK 1 Lindenallee'),
    () => ({ rezizCount: 48 }),
  ],
  [
    'ENDPOINT_CORRECTION_UNSAFE',
    'CableConnection',
    () => cable('VK 3 Lindenallee'),
    () => ({ kvzId: findDemoRecord(site.project.kvz, 'number', 'KVz 2').id }),
  ],
  [
    'END_BINDING_IN_USE',
    'CableEnd',
    () => cable('VK 1 Lindenallee').ends[0],
    () => ({ microductId: bundle().ducts[3]?.id }),
  ],
  ['DUCT_LOCATION_MISSING', 'Muffe', () => muffe('M1'), () => ({ schachtId: schacht('S2').id })],
  ['EVS_NUMBER_EXISTS', 'Evs', () => evs(1), () => ({ number: 2 })],
  ['PLAN_DRAFT_EXISTS', 'Evs', () => evs(1), () => ({ number: 77 })],
  ['PLAN_DRAFT_EXISTS', 'SplicePlan', () => planOf(evs(1).popId, 'APPROVED'), () => ({ revision: true })],
  [
    'CREATE_PLAN_REVISION',
    'SpliceAssignment',
    () => found(planOf(evs(1).popId, 'APPROVED').assignments[0]),
    () => ({ delete: true }),
  ],
  [
    'EVS_POSITION_OR_TUBE_OCCUPIED',
    'SpliceProposal',
    () => findDemoRecord(site.project.proposals, 'state', 'OPEN'),
    () => ({ resolve: true }),
  ],
])('shows in the preview that %s forbids a change, and writes nothing', async (code, kind, find, changes) => {
  // A deep copy, since the records are changed in place. The comparison at the end covers the
  // whole project, including its log.
  const before = structuredClone(site.project);
  const { answer, apply } = await preview(kind, find(), changes());
  expect(answer.blockers).toEqual([code]);
  // Applying checks the blockers again, so a client that ignores the preview gets the same code as
  // an error.
  expect(await apply()).toMatchObject({ status: 409, body: { code } });
  expect(site.project).toEqual(before);
});

it('adds marked ducts to a bundle, unless the bundle or its cables have changed since the preview', async () => {
  // The bundle grows from 14 to 16, so exactly two markings are needed, one for each new duct.
  const changes = {
    ductCount: 16,
    extraMarkings: ['Dreifachring', 'Punkt'].map((identifier) => ({ color: 'BLUE', identifier })),
  };
  const first = await preview('MicroductBundle', bundle(), changes);
  expect(first.answer).toMatchObject({ before: { ductCount: 14 }, after: { ductCount: 16 } });
  expect(first.answer.dependencies).toMatchObject({ cables: [{ rezizCount: 96 }], bindings: [{}, {}] });
  // Imitates an edit by someone else between the preview and its confirmation.
  bundle().version += 1;
  expect(await first.apply()).toMatchObject({ status: 409, body: { code: 'STALE_WRITE' } });
  expect(bundle().ducts).toHaveLength(14);

  // The first preview is bound to the old version, so a new one is needed.
  const second = await preview('MicroductBundle', bundle(), changes);
  // The bundle's version stays the same, but the cables in it change.
  const end = found(cable('VK 1 Lindenallee').ends[0]);
  const ductId = end.microductId;
  // Only the cable end changes, and no version is raised. The refusal shows that the token also
  // covers the objects that the preview lists as dependencies.
  end.microductId = null;
  expect(await second.apply()).toMatchObject({ status: 409, body: { code: 'STALE_WRITE' } });
  end.microductId = ductId;
  // With the binding restored, the same token works again. It depends on the state of the data,
  // and a refused attempt doesn't use it up.
  expect(await second.apply()).toMatchObject({ status: 200 });
  // Skips the 14 former ducts. The new ones continue the numbering with 15 and 16.
  expect(bundle().ducts.slice(14)).toMatchObject([
    { number: 15, identifier: 'Dreifachring' },
    { number: 16 },
  ]);
});

it('keeps the names of a cable’s tubes when the number of its fibres is corrected', async () => {
  const former = cable('Altkabel 7');
  // Gives the second tube a name of its own, which would be lost if the correction replaced the
  // existing tubes with new ones.
  const tube = found(site.project.tubes.get(found(former.tubeIds[1])));
  tube.designation = 'Schule';
  const { apply } = await preview('CableConnection', former, { rezizCount: 96 });
  expect(await apply()).toMatchObject({ status: 200 });
  // 96 fibres make 8 tubes of 12.
  expect(former.tubeIds).toHaveLength(8);
  expect(site.project.tubes.get(tube.id)).toMatchObject({ designation: 'Schule' });
});

it.each<[kind: 'Evs' | 'Muffe', find: () => { readonly id: string }, field: string, value: () => unknown]>([
  ['Evs', () => evs(1), 'number', () => 77],
  ['Muffe', () => muffe('M4'), 'schachtId', () => schacht('S2').id],
])(
  'defers the correction of a %s until the next revision of its plan is approved',
  async (kind, find, field, value) => {
    // Keeps the live record, so the checks below see whether and when its field changes.
    const object: object = find();
    const isPop = kind === 'Evs';
    // The plan of an Evs belongs to its PoP, while a Muffe owns its plan itself.
    const ownerId = isPop ? evs(1).popId : found(find()).id;
    // An open draft would block the correction with PLAN_DRAFT_EXISTS, as in the table above.
    // Without it, the approved plan can get a new revision.
    if (isPop) site.project.plans.delete(planOf(ownerId, 'DRAFT').id);
    const before = { [field]: Reflect.get(object, field) };
    const changes = { [field]: value() };

    const { answer, apply } = await preview(kind, find(), changes);
    expect(answer).toMatchObject({ before, after: changes, requiresRevision: true, blockers: [] });
    const { body } = await apply();
    // Applying creates the revision but leaves the object as it was, because the approved plan
    // still describes the former value.
    expect(object).toMatchObject(before);
    const draft = found(site.project.plans.get(body.revisionId));
    expect(body.row).toEqual(isPop ? { popId: ownerId } : { muffeId: ownerId });
    const { row, choices } = ObjectEditInfo.parse((await office('GET', `/edit/SplicePlan/${draft.id}`)).body);
    // The draft carries the new values together with the former ones. Those are needed later to
    // notice that the object has changed in the meantime.
    expect(row.pendingChanges).toEqual({ changes, before });
    if (!isPop) expect(choices.schachtId).toHaveLength(2);

    const { store } = site.server;
    const change = store.changeBy(findDemoRecord(store.records.users, 'login', 'office'));
    // Approves the draft directly, without a request. Only this step writes the waiting values to
    // the object.
    approvePlan(site.project, change, draft, undefined);
    expect(object).toMatchObject(changes);
  },
);

it('requires a deferred correction to be confirmed again if its object has changed', async () => {
  const unit = evs(1);
  site.project.plans.delete(planOf(unit.popId, 'DRAFT').id);
  // The number makes the whole correction wait, including the note, which could have been patched
  // directly on its own.
  const correction = await preview('Evs', unit, { number: 77, note: 'Links oben' });
  const draft = found(site.project.plans.get((await correction.apply()).body.revisionId));
  // Validates anew at each call, so the same function shows the state before the edit, after it
  // and after the confirmation.
  const needsRecheck = () => validatePlan(site.project, draft).errors.includes('ACTIVE_PLAN_CHANGED');
  expect(needsRecheck()).toBe(false);
  const edit = { version: unit.version, changes: { note: 'Rechts' }, sourceCorrection: false };
  // Changes a field that the waiting correction also covers. Its former value no longer matches
  // the one kept in the draft.
  await office('PATCH', `/edit/Evs/${unit.id}`, edit);
  expect(needsRecheck()).toBe(true);
  const { answer, apply } = await preview('SplicePlan', draft, { recheckPending: true });
  // The confirmation takes the present values as the new starting point: the number is still 1,
  // and the note is the one just patched.
  expect(answer.changes.pendingBefore).toEqual({ number: 1, note: 'Rechts' });
  expect(await apply()).toMatchObject({ status: 200 });
  expect(needsRecheck()).toBe(false);
});

it('turns a proposal into a splice when its position is free, and logs the plan of the removed splice', async () => {
  const draft = planOf(evs(2).popId, 'DRAFT');
  const splice = found(draft.assignments[0]);
  // The table above shows that the open proposal is blocked by an occupied position. Removing this
  // splice frees it.
  const removal = await preview('SpliceAssignment', splice, { delete: true });
  await removal.apply();
  expect(draft.assignments).toEqual([]);
  // The splice no longer exists after the removal, so the log entry itself must name the plan. The
  // activity list below needs it to find the PoP.
  expect(site.project.activity.at(-1)).toMatchObject({
    action: 'TECHNICAL_CORRECTION',
    changes: { before: { planId: draft.id, positionId: splice.positionId }, after: {} },
  });
  // The log appends new entries at the end, but the request lists the newest first.
  const [removed] = (await crew('GET', '/activity')).body.items;
  expect(removed.object).toMatchObject({ popId: draft.ownerId, label: expect.stringContaining('PoP Aue') });
  const proposal = findDemoRecord(site.project.proposals, 'state', 'OPEN');
  const { apply } = await preview('SpliceProposal', proposal, { resolve: true });
  expect(await apply()).toMatchObject({ status: 200 });
  expect(proposal.state).toBe('RESOLVED');
  // The new splice joins the proposal's tube to the position of the removed one. It is the only
  // splice in the draft.
  expect(draft.assignments).toMatchObject([
    { sourceTubeId: proposal.sourceTubeId, positionId: splice.positionId },
  ]);
});

it('dismisses a proposal whose cable was removed from the draft', async () => {
  const proposal = findDemoRecord(site.project.proposals, 'state', 'OPEN');
  const draft = found(site.project.plans.get(proposal.planId));
  const cableId = found(site.project.tubes.get(proposal.sourceTubeId)).cableId;
  // Takes the proposal's cable out of the draft while the proposal is still open. Dismissing it
  // must work even though its tube no longer belongs to the plan.
  await office('DELETE', `/pop-splice-plans/${draft.id}/cables/${cableId}`, { version: draft.version });
  const { apply } = await preview('SpliceProposal', proposal, { dismiss: true });
  expect(await apply()).toMatchObject({ status: 200 });
  expect(proposal.state).toBe('DISMISSED');
});

it('moves a cable without plans or measurements to another KVz', async () => {
  const moved = cable('VK 5 Gartenstraße');
  // Removes the plans so that none of them stands in the way of the move. For another cable, the
  // table above expects ENDPOINT_CORRECTION_UNSAFE.
  site.project.plans.clear();
  const kvz = findDemoRecord(site.project.kvz, 'number', 'KVz 2');
  const { answer, apply } = await preview('CableConnection', moved, { kvzId: kvz.id });
  expect(answer.after).toEqual({ kvzId: kvz.id });
  expect(await apply()).toMatchObject({ status: 200 });
  // The list holds exactly the moved cable, so the filter already uses the new KVz.
  expect((await crew('GET', `/cables?kvzId=${kvz.id}`)).body.items).toMatchObject([{ id: moved.id }]);
});

it('shows a measurement only in the history of the cable end where it was recorded', async () => {
  const { id, ends } = cable('VK 5 Gartenstraße');
  // The second element of ends is end B, so its version goes with the path that ends in B.
  await crew('PATCH', `/cables/${id}/ends/B`, { version: ends[1].version, marker: 7 });
  const [atA, atB] = await Promise.all(ends.map((end) => office('GET', `/edit/CableEnd/${end.id}`)));
  // Both ends belong to the same cable, yet the entry must not appear at end A, where nothing was
  // measured.
  expect(atA?.body.history).toEqual([]);
  expect(atB?.body.history).toMatchObject([{ changes: { after: { marker: 7 } } }]);
});
