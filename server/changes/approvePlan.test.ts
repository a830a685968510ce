/*
 * Tests validation and approval of plans on the demo data. Most tests make a complete revision of
 * the approved plan at M1, alter it and compare the validation result with exact codes or counts.
 * Each test gets a new store, so it may damage records freely. The expected numbers depend on the
 * demo records and must change with them.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { Change } from '../Change.ts';
import { makeDemoRecords } from '../demo/makeDemoRecords.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { validatePlan } from '../plans/validatePlan.ts';
import { found } from '../Refusal.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { Store } from '../Store.ts';
import { approvePlan } from './approvePlan.ts';
import { completeDraft } from './completeDraft.ts';
import { createRevision } from './createRevision.ts';
import { openProposal } from './recordProposal.ts';
import { stageTopology } from './stageTopology.ts';
import { validateDraft } from './validateDraft.ts';

/**
 * Set again before each test. The helpers below read these variables, so they work only inside a
 * test.
 */
let store: Store;
let project: ProjectRecord;
let change: Change;
beforeEach(() => {
  store = new Store(undefined, (files) => makeDemoRecords('', files));
  project = findDemoRecord(store.records.projects, 'name', 'Birkenpark');
  change = store.changeBy(findDemoRecord(store.records.users, 'login', 'office'));
});

/**
 * The owner and its plans are looked up at once, but the status is compared only when `approved`
 * or `draft` is called. It finds Muffen and POPs alike, by designation.
 */
const plansOf = (name: string) => {
  const owners = [...project.muffen.values(), ...project.pops.values()];
  const owner = found(owners.find(({ designation }) => designation === name));
  const plans = [...project.plans.values()].filter(({ ownerId }) => ownerId === owner.id);
  const withStatus = (status: string) => found(plans.find((plan) => plan.status === status));
  return { approved: () => withStatus('APPROVED'), draft: () => withStatus('DRAFT') };
};

/** A complete revision of the plan at M1, which splices C1 onto C2 and C4. */
function revise(): PlanRecord {
  const draft = createRevision(project, change, plansOf('M1').approved());
  completeDraft(project, draft);
  return draft;
}

it('lists what the unfinished drafts of the demo company lack', () => {
  expect(validatePlan(project, plansOf('M2').draft()).errors).toEqual([
    'NO_ASSIGNMENTS',
    'UNALLOCATED_TUBES',
    'UNRESOLVED_PROPOSALS',
    'DISTRIBUTION_UNCONFIRMED',
  ]);
  // Completing the draft settles its open tubes, but not its proposals or incomplete positions, so
  // those two codes remain.
  const draft = plansOf('P1').draft();
  completeDraft(project, draft);
  expect(validatePlan(project, draft).errors).toEqual(['INCOMPLETE_POSITIONS', 'UNRESOLVED_PROPOSALS']);
});

describe('reports in an otherwise complete draft', () => {
  // Each case pairs a code with a function that causes exactly that error. The first makes a
  // spliced tube a reserve as well, and the second removes a cable that the draft still lists.
  it.each<[code: string, spoil: (draft: PlanRecord) => void]>([
    [
      'INVALID_MAPPING',
      ({ assignments, reserves }) =>
        reserves.push({ ...found(reserves[0]), tubeId: found(assignments[0]).sourceTubeId }),
    ],
    ['CABLE_UNAVAILABLE', ({ cables }) => project.cables.delete(found(cables[0]).cableId)],
    [
      'ACTIVE_PLAN_CHANGED',
      () => {
        // The revision was made from this plan, which is now no longer in force.
        plansOf('M1').approved().status = 'SUPERSEDED';
      },
    ],
    [
      'UNRESOLVED_PROPOSALS',
      (plan) => {
        const place = { sourceTubeId: '', evsNumber: 1, cassetteNumber: 1, positionCode: 'A' } as const;
        project.proposals.set('p', {
          kind: 'EVS',
          ...openProposal(plan, change),
          ...place,
        });
      },
    ],
  ])('%s', (code, spoil) => {
    const draft = revise();
    // Shows that the draft had no errors beforehand, so the code found below comes from `spoil`
    // alone.
    expect(validatePlan(project, draft).errors).toEqual([]);
    spoil(draft);
    expect(validatePlan(project, draft).errors).toEqual([code]);
  });
});

it('accepts a plan without splices if every tube is a reserve', () => {
  const draft = revise();
  draft.assignments = [];
  // Needed a second time, because emptying the assignments left their tubes undecided. The 2
  // changed completed splices are those of the former plan that are now gone.
  completeDraft(project, draft);
  expect(validatePlan(project, draft)).toMatchObject({ valid: true, required: 0, changedCompletedCount: 2 });
});

it('counts changed and unchanged splices, and returns a new validation token after each change', () => {
  const draft = revise();
  const before = validatePlan(project, draft);
  // `splice` also removes both from the draft, so the push below adds back only one of them.
  const [first, second] = draft.assignments.splice(0, 2);
  // The first tube of the trunk cable takes the target of the second tube, which is left without a splice.
  draft.assignments.push({ ...found(first), targetTubeId: found(second).targetTubeId });
  const after = validatePlan(project, draft);
  // The former plan has 14 splices: 12 are the same, the first has a new target and the second is
  // gone. The push reuses a known source tube, so it counts as changed and not as added.
  expect(after.comparison).toMatchObject({ unchanged: 12, changed: 1, removed: 1, added: 0 });
  // Both completed splices of the former plan are among the two that were altered, so none of the
  // 12 unchanged ones is completed.
  expect([after.completedResetCount, after.unchangedCompletedCount]).toEqual([2, 0]);
  expect(after.validationToken).not.toBe(before.validationToken);
});

it('checks a draft of a technical change against the network after that change', () => {
  const site = findDemoRecord(store.records.projects, 'name', 'Gartenstadt');
  const cable = findDemoRecord(site.cables, 'cableDesignation', 'VK 3 Gartenweg');
  const muffe = findDemoRecord(site.muffen, 'designation', 'M1');
  // Takes the cable's second end, which stays the same in the staged change. Only the first end
  // moves, to M1.
  const [, { point }] = cable.ends;
  stageTopology(store, site, change, cable.id, {
    version: cable.version,
    mode: 'CORRECT',
    a: { type: 'MUFFE', id: muffe.id, microductId: null },
    b: { type: 'KVZ', id: point.id, microductId: null },
    reason: 'Beginnt in M1',
    newRole: 'OUTGOING',
    reserveNewEnds: true,
    swapSides: false,
    orientationConfirmed: false,
  });
  const drafts = [...site.plans.values()].filter(({ status }) => status === 'DRAFT');
  const draft = found(drafts.find(({ ownerId }) => ownerId === muffe.id));
  completeDraft(site, draft);
  // Staging leaves the cable's route in the project as it was, so plain validation doesn't find
  // the cable at M1. `validateDraft` takes the staged change into account and accepts the same
  // draft.
  expect(validatePlan(site, draft).errors).toEqual(['CABLE_UNAVAILABLE']);
  expect(validateDraft(site, draft).errors).toEqual([]);
});

it('applies a deferred correction when its draft is approved', () => {
  const muffe = findDemoRecord(project.muffen, 'designation', 'M1');
  const schachtId = findDemoRecord(project.schachts, 'address', 'Parkstraße 30').id;
  const draft = revise();
  // Copied now, because approval overwrites the Muffe's own value and the test needs the old one
  // afterwards.
  const before = { schachtId: muffe.schachtId };
  draft.pendingCorrection = {
    kind: 'Muffe',
    objectId: muffe.id,
    before,
    changes: { schachtId },
    isSourceCorrection: true,
  };
  // A waiting correction doesn't make the draft invalid. It takes effect on approval.
  expect(validatePlan(project, draft).valid).toBe(true);
  approvePlan(project, change, draft, undefined);
  expect(muffe.schachtId).toBe(schachtId);
  expect(project.sourceCorrections.get(muffe.id)).toEqual({ original: before });
  expect(project.activity.some(({ action }) => action === 'TECHNICAL_REVISION_APPLIED')).toBe(true);
});
