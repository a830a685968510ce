/*
 * Checks the traces that a crew member gets for a KVz or for a single splice, using the demo
 * project. The site is started anew for each test, because one test completes a splice. Answers
 * pass through the RouteTrace schema in a shared helper, except where only the status 404 matters.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { RouteTrace } from '../../src/core/contracts/routeTrace.ts';
import { completeSplice } from '../changes/changeSplice.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import { findActivePlan } from '../records/findPlan.ts';
import { type DemoSite, type Send, startDemoSite } from '../startDemoSite.ts';

let site: DemoSite;
let crew: Send;
beforeEach(async () => {
  site = await startDemoSite();
  crew = await site.signIn('crew1');
});
afterEach(() => site.server.close());

it('traces the fibres of a KVz through two Muffen to their positions at the POP', async () => {
  const { routes, source, bdLayout } = await traceKvz('KVz 61');
  expect(source).toBe('SERVER');
  // Reduces each route to three short values. An EVS with number 3, cassette 1 and position A
  // becomes "EVS 3 / 1A", and a route without an EVS keeps its null.
  const shown = routes.map(({ status, evs, completedSplices, totalSplices }) => [
    status,
    evs && `EVS ${evs.number} / ${evs.cassette}${evs.position}`,
    `${completedSplices}/${totalSplices}`,
  ]);
  expect(shown).toEqual([
    ['COMPLETE', 'EVS 3 / 1A', '3/3'],
    ['IN_PROGRESS', 'EVS 3 / 1B', '1/3'],
    ['NOT_STARTED', 'EVS 3 / 2A', '0/3'],
    ['INCOMPLETE', null, '0/1'],
    ['RESERVE', null, '0/0'],
    ['RESERVE', null, '0/0'],
  ]);
  expect(bdLayout?.cables[0]).toMatchObject({
    workingCount: 4,
    reserveBds: [{ number: 5, referenceEvsNumber: 3 }, { number: 6 }],
    needsProjectCheck: false,
  });
});

it('shows a completed splice in the next trace, and can trace a single splice', async () => {
  const muffe = findDemoRecord(site.project.muffen, 'designation', 'M6');
  const plan = found(findActivePlan(site.project, muffe.id));
  const splice = found(plan.assignments[1]);
  // Traces anew on each call, so that the second call sees the change made in between. The
  // assignmentId limits the trace to the route through this splice.
  const readPath = () => traceKvz('KVz 61', `?assignmentId=${splice.id}`);
  expect((await readPath()).routes).toMatchObject([{ status: 'IN_PROGRESS', completedSplices: 1 }]);
  // The splice is completed directly in the store in the name of crew1, not by a request. The
  // route goes from 1 to 2 completed splices, and stays IN_PROGRESS because it has 3 in total.
  const change = site.server.store.changeBy(
    findDemoRecord(site.server.store.records.users, 'login', 'crew1'),
  );
  completeSplice(site.project, plan, splice, change, { completed: true, version: 0 });
  const { routes, bdLayout, summary } = await readPath();
  expect(routes).toMatchObject([{ status: 'IN_PROGRESS', completedSplices: 2 }]);
  // A trace of a single splice comes without a bdLayout, and its summary counts just the one
  // route.
  expect([bdLayout, summary?.totalRoutes]).toEqual([undefined, 1]);
});

it('shows what packages lack: ducts, outdated plans, and cables that continue without a splice', async () => {
  const [viaDuct] = (await traceKvz('KVz 1')).routes;
  const duct = { bundle: 'MRV 14 Aue', number: 1, color: 'RED' };
  // Both ends of the cable lie in the same duct, so the route has no warnings and needs no
  // continuity.
  expect(viaDuct?.steps[1]).toMatchObject({ type: 'CABLE', microductA: duct, microductB: duct });
  expect(viaDuct).toMatchObject({ warnings: [], continuities: [] });
  expect((await traceKvz('KVz 4')).routes[0]?.warnings).toEqual(['STALE_PLAN']);
  expect((await traceKvz('KVz 61')).routes[0]).toMatchObject({
    warnings: ['CONTINUITY_DOCUMENTARY_ONLY'],
    continuities: [{ sourceLabel: 'VK 6 Mühlenweg', targetLabel: 'VK 7 Mühlenweg' }],
  });
});

it('answers 404 for an unknown kind, an unknown object, or an object of another kind', async () => {
  const { id } = findDemoRecord(site.project.kvz, 'number', 'KVz 1');
  // The second path uses the id of an existing KVz under the wrong kind. The path is also passed
  // to expect as the message, so that a failure names it.
  for (const path of [`Schacht/${id}`, `Muffe/${id}`, 'Kvz/none', 'CableConnection/none']) {
    expect((await crew('GET', `/trace/${path}`)).status, path).toBe(404);
  }
});

async function traceKvz(number: string, query = ''): Promise<RouteTrace> {
  const { id } = findDemoRecord(site.project.kvz, 'number', number);
  return RouteTrace.parse((await crew('GET', `/trace/Kvz/${id}${query}`)).body);
}
