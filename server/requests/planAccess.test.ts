/*
 * Checks what an employee may do with plans: read them and complete splices, but not change the
 * plans themselves. One demo site serves all tests, which works because the refused requests
 * change nothing and the last test compares with a count it reads itself.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { PlanRevisionPage } from '../../src/core/contracts/planning.ts';
import { MuffeSpliceAssignmentPage, MuffeSplicePlan } from '../../src/core/contracts/splicePlans.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import { type DemoSite, type Send, startDemoSite } from '../startDemoSite.ts';
import { allocationRequests } from './allocationRequests.ts';
import { editRequests } from './editRequests.ts';
import { manualRequests } from './manualRequests.ts';
import { pairProposalRequests } from './pairProposalRequests.ts';
import { planRequests } from './planRequests.ts';
import { popAssignmentRequests } from './popAssignmentRequests.ts';
import { popPlacementRequests } from './popPlacementRequests.ts';
import { proposalRequests } from './proposalRequests.ts';
import { workspaceRequests } from './workspaceRequests.ts';

let site: DemoSite;
let crew: Send;
beforeAll(async () => {
  site = await startDemoSite('Birkenpark');
  crew = await site.signIn('crew1');
});
afterAll(() => site.server.close());

/**
 * The cases come from the request definitions, so a write added to one of these lists is tested
 * without further work. A new list has to be added here.
 */
const planWrites = [
  ...planRequests,
  ...popAssignmentRequests,
  ...proposalRequests,
  ...pairProposalRequests,
  ...allocationRequests,
  ...manualRequests,
  ...workspaceRequests,
  ...popPlacementRequests,
  ...editRequests,
].filter(({ method }) => method !== 'GET');

it.each(planWrites)('refuses $method $path to employees', async ({ method, path }) => {
  // The project prefix has to go first, as its parameter would otherwise be replaced too and the
  // prefix no longer match. The random ids belong to no record, so the test also shows that the
  // role is checked before any lookup.
  const below = path.replace('/projects/:projectId', '').replace(/:\w+/g, () => randomUUID());
  expect(await crew(method, below, {})).toMatchObject({ status: 403, body: { code: 'FORBIDDEN' } });
});

it('shows employees every plan, and lets them complete splices of the plan in force', async () => {
  const muffe = findDemoRecord(site.project.muffen, 'designation', 'M1');
  const revisions = PlanRevisionPage.parse(
    (await crew('GET', `/muffen/${muffe.id}/splice-plans?page=1`)).body,
  );
  const { id } = found(revisions.items.find(({ active }) => active));
  const readPlan = async () => MuffeSplicePlan.parse((await crew('GET', `/splice-plans/${id}`)).body);
  const path = `/splice-plans/${id}/assignments?page=1&remaining=true`;
  // The list is limited to remaining splices, so its first item is one that can still be
  // completed.
  const [open] = MuffeSpliceAssignmentPage.parse((await crew('GET', path)).body).items;
  // This has to be read before the splice is completed. Comparing with it keeps the test
  // independent of how many splices the demo has already completed.
  const before = await readPlan();
  const tick = { version: open?.progress.version, completed: true };
  expect((await crew('PATCH', `/splice-assignments/${open?.id}/progress`, tick)).status).toBe(200);
  expect((await readPlan()).completed).toBe(before.completed + 1);
});
