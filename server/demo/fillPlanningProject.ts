/*
 * Builds the planning project from the ground up: places first, then the cables between them, then
 * the splice plans over those cables. Each step uses the records that earlier ones returned, so
 * the steps can't be reordered freely. Splices of the approved plans are then completed or
 * started, which gives plans with work in progress next to drafts that nobody has worked on.
 */
import { completeSplice, startSplice } from '../changes/changeSplice.ts';
import { createCable, type NewCable } from '../changes/createCable.ts';
import { createKvz } from '../changes/createKvz.ts';
import { createMuffe } from '../changes/createMuffe.ts';
import { createEvs, createPop } from '../changes/createPop.ts';
import { createSchacht } from '../changes/createSchacht.ts';
import { addPlan, carryOver, type DemoSplice, spliceRange } from './addPlan.ts';
import type { Demo } from './Demo.ts';
import { placeInProject } from './placeOnMap.ts';

/**
 * Fills the project for planning splices: plans in every state, unplanned cables, and a cabinet without a cable.
 */
export function fillPlanningProject({ records, planning: project, by, office, crew1 }: Demo): void {
  // The places, the cables and the superseded plan share this one change and so one time, 50 days
  // ago. The plans after it are 40 and 5 days old, so the history runs in a plausible order.
  const change = by(office, 50);
  const place = (number: number) => placeInProject(records, project, number);
  const addPop = (designation: string, address: string, number: number) =>
    createPop(project, change, { designation, address, note: null, ...place(number) });
  const pop1 = addPop('P1', 'Parkstraße 1', 1);
  const pop2 = addPop('P2', 'Parkstraße 3', 2);
  const evs1 = createEvs(project, change, pop1.id, { number: 1, note: null });
  createEvs(project, change, pop2.id, { number: 2, note: null }).occupancyConfirmedAt = change.at;
  createEvs(project, change, pop2.id, { number: 3, note: null });
  evs1.occupancyConfirmedAt = change.at;
  const schacht = createSchacht(project, change, {
    number: 'S-12',
    address: 'Parkstraße 12',
    note: null,
    ...place(3),
  });
  const unnumbered = createSchacht(project, change, { address: 'Parkstraße 30', note: null, ...place(4) });
  const muffe1 = createMuffe(project, change, schacht.id, 'M1');
  const muffe2 = createMuffe(project, change, unnumbered.id, 'M2');
  // KVz 101 to 105 take the places 5 to 9, since 101 - 96 = 5 and the places 1 to 4 are used
  // above. No cable below leads to KVz 105.
  const cabinets = [101, 102, 103, 104, 105].map((number) =>
    createKvz(project, change, {
      number: `KVz ${number}`,
      address: `Birkenring ${number}`,
      plannedCassettes: 8,
      ...place(number - 96),
    }),
  );
  // Turns a cabinet's number into a cable end: 103 is found at index 2. Only 101 to 105 have a
  // record.
  const kvz = (number: number) => ({ kind: 'Kvz', id: cabinets[number - 101]?.id ?? '' }) as const;
  const atPop = (id: string) => ({ kind: 'Pop', id }) as const;
  const atMuffe = (id: string) => ({ kind: 'Muffe', id }) as const;

  const lay = (
    name: string,
    a: NewCable['a'],
    b: NewCable['b'],
    rezizCount: number,
    activeGroups?: number,
    fibersPerTube = 12,
  ) => {
    const cable = createCable(project, change, {
      a,
      b,
      lineIdentifier: name,
      construction: { rezizCount, fibersPerTube },
      fields: { cableDesignation: name, origin: a.kind === 'Pop' ? 'POP' : 'DISTRIBUTION' },
    });
    // An activeGroups of 4 becomes the list 1, 2, 3, 4. Where it is left out, as for C5 and C7,
    // the cable gets no kvzPlan here.
    if (activeGroups !== undefined) {
      cable.kvzPlan = {
        activeGroups: Array.from({ length: activeGroups }, (_, index) => index + 1),
        version: 0,
      };
    }
    return cable;
  };
  const trunk = lay('C1', atPop(pop1.id), atMuffe(muffe1.id), 432);
  const toKvz101 = lay('C2', atMuffe(muffe1.id), kvz(101), 96, 6);
  lay('C3', atMuffe(muffe1.id), kvz(102), 48, 4);
  const toMuffe2 = lay('C4', atMuffe(muffe1.id), atMuffe(muffe2.id), 96);
  const toKvz103 = lay('C5', atMuffe(muffe2.id), kvz(103), 48);
  lay('C6', atPop(pop2.id), kvz(104), 96, 6);
  lay('C7', atMuffe(muffe2.id), kvz(104), 96, undefined, 8);

  const former = addPlan(project, change, {
    owner: { kind: 'Muffe', id: muffe1.id },
    status: 'SUPERSEDED',
    cables: [
      [trunk, 'INCOMING'],
      [toKvz101, 'OUTGOING'],
    ],
    splices: spliceRange([trunk, 1], [toKvz101, 1], 2),
  });
  // The ranges on the trunk must not overlap: the first takes six from 1, so the second starts at
  // 7.
  const muffePlan = addPlan(project, by(office, 40), {
    owner: { kind: 'Muffe', id: muffe1.id },
    revision: 2,
    replaces: former,
    status: 'APPROVED',
    cables: [
      [trunk, 'INCOMING'],
      [toKvz101, 'OUTGOING'],
      [toMuffe2, 'OUTGOING'],
    ],
    splices: [...spliceRange([trunk, 1], [toKvz101, 1], 6), ...spliceRange([trunk, 7], [toMuffe2, 1], 8)],
  });
  // The first three splices become done, done with a link to the former plan, and started. Both
  // carried and carriedFrom are the second splice of their plan, so the two plans must begin with
  // the same pairs.
  const [done, carried, started] = muffePlan.assignments;
  const [, carriedFrom] = former.assignments;
  for (const splice of [done, carried]) {
    if (splice) completeSplice(project, muffePlan, splice, by(crew1, 10), { completed: true, version: 0 });
  }
  if (carried && carriedFrom) carryOver(carried, former, carriedFrom);
  if (started) startSplice(project, muffePlan, started, by(crew1, 2), 0);
  addPlan(project, by(office, 5), {
    owner: { kind: 'Muffe', id: muffe2.id },
    status: 'DRAFT',
    cables: [
      [toMuffe2, 'INCOMING'],
      [toKvz103, 'OUTGOING'],
    ],
    splices: [],
  });

  // Three cassettes with two codes each give six positions, in the order 1 A, 1 B, 2 A and so on.
  // The index below then puts trunk 3, at index 2, on cassette 2, code A.
  const positions = ([1, 2, 3] as const).flatMap((cassette) =>
    (['A', 'B'] as const).map((code) => [evs1, cassette, code] as const),
  );
  const popSplices = positions.map(
    (position, index): DemoSplice => ({ source: [trunk, index + 1], position }),
  );
  const popPlan = addPlan(project, by(office, 40), {
    owner: { kind: 'Pop', id: pop1.id },
    status: 'APPROVED',
    cables: [[trunk, null]],
    splices: popSplices,
  });
  for (const splice of popPlan.assignments.slice(0, 2)) {
    completeSplice(project, popPlan, splice, by(crew1, 10), { completed: true, version: 0 });
  }
  // The draft repeats the six splices of the approved plan and adds trunk 7, which has no position
  // yet.
  addPlan(project, by(office, 5), {
    owner: { kind: 'Pop', id: pop1.id },
    revision: 2,
    replaces: popPlan,
    status: 'DRAFT',
    cables: [[trunk, null]],
    splices: [...popSplices, { source: [trunk, 7] }],
  });
}
