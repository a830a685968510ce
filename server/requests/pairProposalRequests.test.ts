/*
 * Follows two suggested pairs of a draft, one usable and one in conflict, from open to decided.
 * The plan is the server's own record, so its version moves with each change, whereas the two
 * proposals are copies from the first answer and keep their old state. The order matters: stale
 * and impossible decisions come first and must leave the plan untouched.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { PairProposalPage } from '../../src/core/contracts/planning.ts';
import { completeDraft } from '../changes/completeDraft.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { validatePlan } from '../plans/validatePlan.ts';
import { found } from '../Refusal.ts';
import { findDraft } from '../records/findPlan.ts';
import { type DemoSite, startDemoSite } from '../startDemoSite.ts';

let site: DemoSite;
beforeEach(async () => {
  site = await startDemoSite('Birkenpark');
});
afterEach(() => site.server.close());

it('turns a suggested pair into a splice or dismisses it, and blocks the plan until then', async () => {
  const { project } = site;
  const plan = found(findDraft(project, findDemoRecord(project.muffen, 'designation', 'M2').id));
  const office = await site.signIn('office');
  const list = async () => {
    const answer = await office('GET', `/splice-proposals/${plan.id}?page=1&proposalKind=PAIR`);
    return PairProposalPage.parse(answer.body).items;
  };
  const [good, bad] = await list();
  expect(good).toMatchObject({
    sourceLabel: 'C4 · HK-Bd 1',
    targetLabel: 'C5 · Bd 1',
    state: 'OPEN',
    conflicts: [],
  });
  expect(bad).toMatchObject({ state: 'OPEN', conflicts: ['INVALID_TUBE_MAPPING'] });
  // Pairs are only listed when the query asks for that kind.
  expect((await office('GET', `/splice-proposals/${plan.id}`)).body.total).toBe(0);
  const sources = (await office('GET', `/object-sources/SpliceProposal?ids=${good?.id}`)).body;
  expect(sources.items[found(good).id]).toMatchObject({ total: 1 });

  // The default for the plan's version is read at each call, so later decisions automatically name
  // the current one.
  const review = async (proposal: typeof good, action: string, planVersion = plan.version, version = 0) => {
    const body = { version, planVersion, action, reason: 'Geprüft' };
    const answer = await office('POST', `/splice-proposals/${proposal?.id}/review-pair`, body);
    return answer.body.code ?? answer.body.state;
  };
  // In turn: a wrong plan version, a wrong proposal version, and correct versions for a pair that
  // can't be spliced.
  expect([
    await review(good, 'CONFIRM', plan.version + 1),
    await review(good, 'CONFIRM', plan.version, 1),
    await review(bad, 'CONFIRM'),
  ]).toEqual(['STALE_WRITE', 'STALE_WRITE', 'INVALID_TUBE_MAPPING']);
  expect(plan).toMatchObject({ version: 0, assignments: [] });

  expect(await review(good, 'CONFIRM')).toBe('RESOLVED');
  expect(plan).toMatchObject({ version: 1, assignments: { length: 1 } });
  // Completes the rest of the draft, so the open proposal remains as its only error.
  completeDraft(project, plan);
  expect(validatePlan(project, plan).errors).toEqual(['UNRESOLVED_PROPOSALS']);
  expect(await review(bad, 'DISMISS')).toBe('DISMISSED');
  // A second decision is refused, even though it names the plan's current version.
  expect(await review(bad, 'DISMISS', plan.version, 1)).toBe('STALE_WRITE');
  expect(validatePlan(project, plan)).toMatchObject({ valid: true, required: 1 });
  expect((await list()).map(({ state }) => state)).toEqual(['RESOLVED', 'DISMISSED']);
});
