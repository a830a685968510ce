/*
 * Runs the splice requests against a demo site that is started anew for each test, since the tests
 * change its records. Records are looked up or altered directly through site.project, while the
 * views come over requests and are parsed with their contracts, so an answer of the wrong shape
 * fails too. The first test follows an EVS from unknown to free positions; the second compares
 * what a draft and an active plan say about the same positions.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { PlanningEvsList } from '../../src/core/contracts/planning.ts';
import { EvsDetail } from '../../src/core/contracts/splicePlans.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import { findActivePlan, findDraft } from '../records/findPlan.ts';
import { type DemoSite, startDemoSite } from '../startDemoSite.ts';

let site: DemoSite;
beforeEach(async () => {
  site = await startDemoSite('Birkenpark');
});
afterEach(() => site.server.close());

it('shows the free positions of an EVS only after its occupancy is confirmed', async () => {
  const office = await site.signIn('office');
  const { id: popId } = findDemoRecord(site.project.pops, 'designation', 'P2');
  const readFirst = async () => {
    const { items } = PlanningEvsList.parse(
      (await office('GET', `/planning/evs?popId=${popId}&search=3`)).body,
    );
    return found(items[0]);
  };
  const unknown = await readFirst();
  expect(new Set(unknown.positions.map(({ state }) => state))).toEqual(new Set(['UNKNOWN']));
  const confirm = (version: number) =>
    office('POST', `/planning/evs/${unknown.id}/confirm-occupancy`, {
      version,
      confirmed: true,
      reason: 'Vor Ort geprüft',
    });
  // The refused attempt with a version one too high must leave the EVS unchanged, or the attempt
  // after it, with the original version, would fail as well.
  expect((await confirm(unknown.version + 1)).body.code).toBe('STALE_WRITE');
  expect((await confirm(unknown.version)).status).toBe(200);
  const { positions, version } = await readFirst();
  expect(version).toBe(unknown.version + 1);
  expect(
    positions.map(({ cassetteNumber, code, cassetteRezizRange: [from, to], state }) =>
      [cassetteNumber, code, from, to, state].join(' '),
    ),
  ).toEqual(
    ['1 A 1 12', '1 B 13 24', '2 A 1 12', '2 B 13 24', '3 A 1 12', '3 B 13 24'].map(
      (place) => `${place} FREE`,
    ),
  );
});

it('takes the state of a position from the draft, except where a splice is completed', async () => {
  const { project } = site;
  const pop = findDemoRecord(project.pops, 'designation', 'P1');
  const { id } = findDemoRecord(project.evs, 'number', 1);
  const active = found(findActivePlan(project, pop.id));
  const draft = found(findDraft(project, pop.id));
  // The draft drops a completed and an open splice, and assigns another tube to the position of a completed one.
  const [, second, , , , sixth] = draft.assignments;
  // The second splice is completed with one tube and now planned with another, hence CONFLICT at
  // position 2. Position 1 stays OCCUPIED although the draft drops it, because its splice is
  // completed; position 6 becomes FREE because its splice was still open.
  Object.assign(found(second), { sourceTubeId: found(draft.assignments[6]).sourceTubeId });
  draft.assignments = draft.assignments.filter((splice, index) => index !== 0 && splice !== sixth);
  const crew = await site.signIn('crew1');
  const { items } = PlanningEvsList.parse((await crew('GET', `/planning/evs?popId=${pop.id}`)).body);
  expect(items[0]?.positions.map(({ state }) => state)).toEqual([
    'OCCUPIED',
    'CONFLICT',
    'RESERVED',
    'RESERVED',
    'RESERVED',
    'FREE',
  ]);

  const countSplices = async (query: string) => {
    const detail = EvsDetail.parse((await crew('GET', `/pops/${pop.id}/evs/${id}${query}`)).body);
    const positions = detail.cassettes.flatMap((cassette) => cassette.positions);
    return positions.filter(({ assignment }) => assignment !== null).length;
  };
  // The draft dropped two of the six splices, which leaves four. Without a planId the count is
  // that of the active plan, even though a draft exists.
  expect([await countSplices(''), await countSplices(`?planId=${draft.id}`)]).toEqual([6, 4]);
  expect(await countSplices(`?planId=${active.id}`)).toBe(6);
});
