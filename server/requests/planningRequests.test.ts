/*
 * Runs the planning requests against a demo server, from the preview of an import to the review of
 * its proposals. beforeEach refills the shared variables, and the helpers read them when called.
 * The tests also read and write the records of `site.project` directly, to check results or to set
 * up states without further requests. Order matters: generating needs the token of a preview, and
 * a review sends the version of a listed proposal.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import {
  EvsOccupancyPage,
  ListedProposal,
  ListedProposalPage,
  PlanningOwners,
  PlanningPreview,
  PlanningSourcePage,
} from '../../src/core/contracts/documentPlanning.ts';
import { completeDraft } from '../changes/completeDraft.ts';
import { addTestDraft } from '../document-imports/addTestDraft.ts';
import { importAll } from '../document-imports/importAll.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import type { ApplicationRecord } from '../records/documents.ts';
import { findDraft } from '../records/findPlan.ts';
import { type DemoSite, type Send, startDemoSite } from '../startDemoSite.ts';

let site: DemoSite;
let office: Send;
let application: ApplicationRecord;
let muffeId: string;
let popId: string;
/** The imported network suggests two splices and a reserve at M9, and a position on EVS 70. */
beforeEach(async () => {
  // Each test gets its own site, because the tests change its records and count plans and
  // proposals from zero.
  site = await startDemoSite('Erlengrund');
  office = await site.signIn('office');
  const { store } = site.server;
  const change = store.changeBy(findDemoRecord(store.records.users, 'login', 'office'));
  // The argument runs first: the test draft is added, then importAll applies it. Both use a change
  // made for the same user that `office` signs in as.
  application = importAll(site.project, addTestDraft(site.project, change), change);
  muffeId = findDemoRecord(site.project.muffen, 'designation', 'M9').id;
  popId = findDemoRecord(site.project.pops, 'designation', 'PoP Nord').id;
});
// Each test starts a server of its own, so each one has to be closed.
afterEach(() => site.server.close());

const reason = 'Geprüft';

/**
 * Hands back `generate` as a function instead of calling it. A test can look at the preview first,
 * or send the same token twice to see the second attempt refused.
 */
async function preview(ownerType: 'Muffe' | 'Pop', ownerId: string) {
  const asked = { ownerType, ownerId, applicationId: application.id };
  const seen = PlanningPreview.parse((await office('POST', '/planning/preview', asked)).body);
  const generate = () => office('POST', '/planning/generate', { ...asked, token: seen.token, reason });
  return { seen, generate };
}

async function list(query = ''): Promise<ListedProposal[]> {
  return ListedProposalPage.parse((await office('GET', `/planning/proposals?${query}`)).body).items;
}

/**
 * The plan version is read fresh from the record, while the proposal version is the one the caller
 * listed. A repeated review with the same object is therefore stale because of the proposal, not
 * the plan. Returns the error code if there is one, otherwise the new state, so a single `expect`
 * covers both outcomes.
 */
async function review({ id, version, planId }: ListedProposal, action: string, choice: object = {}) {
  const planVersion = found(site.project.plans.get(planId)).version;
  const body = { version, planVersion, action, reason, ...choice };
  const answer = await office('POST', `/planning/proposals/${id}/review`, body);
  return answer.body.code ?? ListedProposal.parse(answer.body).state;
}

it('proposes the splices of an import once, in the first draft of the Muffe', async () => {
  expect(PlanningSourcePage.parse((await office('GET', '/planning/sources')).body).items).toMatchObject([
    { id: application.id, document: { title: 'Plan' } },
  ]);
  const { seen, generate } = await preview('Muffe', muffeId);
  const pair = { incomingCable: 'HK 9', outgoingCable: 'VK 9', incomingFibers: 12 };
  expect(seen).toMatchObject({ requiresRevision: false, diagnostics: [] });
  expect(seen.candidates).toMatchObject([
    { kind: 'PAIR', category: 'PROPOSED', context: { ...pair, hk: 1, bd: 3 } },
    { kind: 'PAIR', category: 'PROPOSED', context: { ...pair, hk: 2, bd: 4 } },
    { kind: 'RESERVE', category: 'PROPOSED', context: { incomingCable: 'HK 9', hk: 8 } },
  ]);
  // The preview has found three candidates, yet neither a plan nor a proposal has been stored.
  expect([site.project.plans.size, site.project.proposals.size]).toEqual([0, 0]);
  expect((await generate()).status).toBe(200);
  // The first run has changed the project, so the token from before it no longer holds.
  expect((await generate()).body.code).toBe('STALE_WRITE');
  const again = await preview('Muffe', muffeId);
  // A new preview recognises all candidates as existing. Generating from it adds nothing, which
  // the empty `others` below confirms.
  expect(again.seen.candidates.every(({ existingId }) => existingId)).toBe(true);
  await again.generate();

  const [first, second, reserve, ...others] = await list();
  expect(others).toEqual([]);
  const plan = found(findDraft(site.project, muffeId));
  expect(await review(found(first), 'ACCEPT')).toBe('RESOLVED');
  expect(await review(found(first), 'ACCEPT')).toBe('STALE_WRITE');
  expect(await review(found(reserve), 'ACCEPT')).toBe('RESOLVED');
  // The target tube of the first splice is already taken by the accepted pair. The refusal leaves
  // the proposal's version as it was, so the same object can still be superseded in the next step.
  expect(await review(found(second), 'ACCEPT', { targetTubeId: first?.targetTubeId })).toBe(
    'TUBE_ALREADY_ALLOCATED',
  );
  expect(await review(found(second), 'SUPERSEDE')).toBe('SUPERSEDED');
  expect(plan).toMatchObject({ assignments: { length: 1 }, reserves: { length: 1 } });
  expect(plan.assignments[0]).toMatchObject({
    sourceTubeId: first?.sourceTubeId,
    targetTubeId: first?.targetTubeId,
  });
  // The accepted splice must lead back to exactly one source.
  const splice = plan.assignments[0]?.id;
  const sources = (await office('GET', `/object-sources/SpliceAssignment?ids=${splice}`)).body;
  expect(sources.items[found(splice)]).toMatchObject({ total: 1 });
});

it('filters proposals by every search field', async () => {
  await (await preview('Muffe', muffeId)).generate();
  await (await preview('Pop', popId)).generate();
  const count = async (query: string) => (await list(query)).length;
  // An empty query piece, as in `?&muffe=m9`, is skipped when the parameters are parsed, so each
  // entry can start with `&`.
  const found = ['', '&muffe=m9', '&kvz=301', '&cable=vk', '&evs=70', '&hk=1', '&bd=4', '&category=REVIEW'];
  // Of the 4 proposals, 3 belong to M9 and 1 to the POP. `cable=vk` gives 2, as the reserve has no
  // outgoing cable. `hk=1` gives 2: the first pair and the POP's tube, since the other two at M9
  // have 2 and 8.
  expect(await Promise.all(found.map(count))).toEqual([4, 3, 2, 2, 1, 2, 1, 1]);
  // The first query joins two filters, and only the reserve on tube 8 passes both.
  expect(await Promise.all(['schacht=S40&hk=8', 'state=RESOLVED', 'search=Uferweg'].map(count))).toEqual([
    1, 0, 3,
  ]);
});

it('splices a tube onto an EVS only after the occupancy of the EVS is confirmed', async () => {
  await (await preview('Pop', popId)).generate();
  const [proposal] = await list();
  expect(proposal).toMatchObject({ proposalKind: 'EVS', reviewCategory: 'REVIEW', evsNumber: 70 });
  // Fetches the occupancy anew on each call, so the last check sees the state after the
  // confirmation and the review.
  const read = async () =>
    found(EvsOccupancyPage.parse((await office('GET', '/planning/evs')).body).items[0]);
  const evs = await read();
  expect(evs).toMatchObject({ unconfirmed: 1, positions: { length: 6 } });
  expect(new Set(evs.positions.map(({ state }) => state))).toEqual(new Set(['UNKNOWN']));
  // The sixth position fits twelve numbers to a position: 5 × 12 + 1 = 61 up to 6 × 12 = 72.
  expect(evs.positions[5]?.rezizRange).toEqual([61, 72]);
  const [position] = evs.positions;
  const choice = { evsId: evs.id, cassetteId: position?.cassetteId, positionId: position?.id };
  // The same proposal object is sent three times: without a position, with one whose occupancy is
  // unknown, and after the confirmation. The third works because the two refusals did not change
  // its version.
  expect(await review(found(proposal), 'ACCEPT')).toBe('INVALID_EVS_POSITION');
  expect(await review(found(proposal), 'ACCEPT', choice)).toBe('EVS_OCCUPANCY_UNKNOWN');
  const confirmed = { version: evs.version, confirmed: true, reason };
  await office('POST', `/planning/evs/${evs.id}/confirm-occupancy`, confirmed);
  expect(await review(found(proposal), 'ACCEPT', choice)).toBe('RESOLVED');
  // Confirming turns the unknown positions free, and accepting then reserves the chosen first one,
  // which leaves 1 reserved and 5 free.
  expect((await read()).positions.map(({ state }) => state)).toEqual(['RESERVED', ...Array(5).fill('FREE')]);
});

it('proposes nothing for a Muffe with a plan in force until that plan has a revision', async () => {
  await (await preview('Muffe', muffeId)).generate();
  // The reviews run one after another, because each reads the plan's version before it is sent and
  // must see the result of the one before.
  for (const proposal of await list()) await review(proposal, 'REJECT');
  const plan = found(findDraft(site.project, muffeId));
  completeDraft(site.project, plan);
  // The status is set directly on the record, so the test needs no approval request to get a plan
  // in force.
  plan.status = 'APPROVED';
  const { seen, generate } = await preview('Muffe', muffeId);
  expect(seen.requiresRevision).toBe(true);
  expect((await generate()).body.code).toBe('PLANNING_REVIEW_REQUIRED');
  // The refused attempt must not leave a new draft behind.
  expect(site.project.plans.size).toBe(1);
  const owners = PlanningOwners.parse((await office('GET', '/planning/owners?search=m9')).body);
  expect(owners).toMatchObject({
    muffen: [{ splicePlans: [{ revision: 1, status: 'APPROVED' }] }],
    pops: [],
    hasNext: false,
  });
});

it('creates proposals for a Muffe while one of its cables is being replaced', async () => {
  const { id: planId } = (await office('POST', `/muffen/${muffeId}/splice-plans`, {})).body;
  const plan = found(site.project.plans.get(planId));
  const cable = findDemoRecord(site.project.cables, 'cableDesignation', 'VK 9');
  plan.cables = [{ cableId: cable.id, role: 'OUTGOING' }];
  plan.status = 'APPROVED';
  // Both ends are taken from the existing cable, so the replacement runs between the same points.
  // The request wants the kind in upper case.
  const [a, b] = cable.ends.map(({ point }) => ({
    type: point.kind.toUpperCase(),
    id: point.id,
    microductId: null,
  }));
  const confirmed = { reserveNewEnds: true, swapSides: false, orientationConfirmed: false };
  const input = {
    ...{ version: cable.version, mode: 'REPLACE', a, b, reason, newRole: 'OUTGOING', ...confirmed },
    replacementDesignation: 'VK 9 neu',
  };
  const { token } = (await office('POST', `/cables/${cable.id}/topology/preview`, input)).body;
  await office('POST', `/cables/${cable.id}/topology/stage`, { ...input, token, confirmed: true });

  // The reserve needs only HK 9 and is still proposed. The two pairs need VK 9, which is being
  // replaced, and become diagnostics instead. Generating must still work with those present.
  const { seen, generate } = await preview('Muffe', muffeId);
  expect(seen).toMatchObject({
    candidates: [{ kind: 'RESERVE', context: { incomingCable: 'HK 9' } }],
    diagnostics: [{ reason: 'UNKNOWN_PHYSICAL_END' }, { reason: 'UNKNOWN_PHYSICAL_END' }],
  });
  expect((await generate()).status).toBe(200);
});

it('marks a proposed pair for a check on site', async () => {
  await (await preview('Muffe', muffeId)).generate();
  const [proposal] = await list();
  const path = `/project-audit/proposals/${proposal?.id}/site-review`;
  const answer = await office('POST', path, { version: proposal?.version, reason });
  expect(answer.body).toMatchObject({ state: 'OPEN', reviewCategory: 'REVIEW' });
  // The first request raised the proposal's version, so the same version is stale the second time.
  expect((await office('POST', path, { version: proposal?.version, reason })).body.code).toBe('STALE_WRITE');
});
