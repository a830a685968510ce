/*
 * Checks how tubes are assigned to EVS positions, which choices are refused, and how many
 * positions an EVS reports as free. Each test starts from new demo records with an added draft for
 * P2, whose single splice occupies one position. The helper `place` takes the first tubes of cable
 * C6 and writes the placements as one string, so that a whole result can be compared at once.
 */
import { beforeEach, expect, it } from 'vitest';
import { NumberedEvsPosition } from '../../src/core/contracts/networkPlanning.ts';
import { makeDemoRecords } from '../demo/makeDemoRecords.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import type { ProjectRecord } from '../records/project.ts';
import { Store } from '../Store.ts';
import { createSplice } from './createSplice.ts';
import { describeEvs, placeTubes } from './placeTubes.ts';

let project: ProjectRecord;
let popId: string;
let tubeIds: readonly string[];
/**
 * P2 has EVS 2, where position 1B is taken, and EVS 3, whose occupancy is unconfirmed. EVS 1 and 4 belong to P1.
 */
beforeEach(() => {
  // The store is built anew for each test, so the draft added below never reaches the next one.
  const store = new Store(undefined, (files) => makeDemoRecords('', files));
  project = findDemoRecord(store.records.projects, 'name', 'Birkenpark');
  popId = findDemoRecord(project.pops, 'designation', 'P2').id;
  tubeIds = findDemoRecord(project.cables, 'cableDesignation', 'C6').tubeIds;
  const evs = findDemoRecord(project.evs, 'number', 2);
  const cassette = found(evs.cassettes[0]);
  // Index 1 is the second position of the first cassette, the 1B that the tests expect to be
  // taken.
  const position = found(cassette.positions[1]);
  const place = { evsId: evs.id, cassetteId: cassette.id, positionId: position.id };
  const [sourceTubeId = ''] = findDemoRecord(project.cables, 'cableDesignation', 'C1').tubeIds;
  const change = { at: '2026-01-01T08:00:00.000Z', newId: () => 'new' };
  const plan = found([...project.plans.values()][0]);
  // Copies an existing plan to get valid values for the remaining fields. Owner, status and
  // assignments are replaced, so the draft holds only this one splice.
  project.plans.set('draft', {
    ...plan,
    id: 'draft',
    ownerKind: 'Pop',
    ownerId: popId,
    status: 'DRAFT',
    assignments: [createSplice(change, { sourceTubeId, ...place })],
  });
});

/**
 * Positions chosen by hand, keyed by the tube's number in its cable rather than by its id.
 */
type Hand = Readonly<Record<number, readonly [evsNumber: number, cassetteNumber: number, code: string]>>;

/**
 * Places the first `count` tubes of C6. In the result, `6:5.1A` means that tube 6 is at EVS 5,
 * cassette 1, position A.
 */
function place(count: number, evsNumbers: readonly number[], byHand: Hand = {}): string {
  const tubes = tubeIds.slice(0, count).map((id) => found(project.tubes.get(id)));
  const slots = new Map(
    tubes.flatMap(({ id, number }) => {
      const slot = byHand[number];
      if (slot === undefined) return [];
      const [evsNumber, cassetteNumber, code] = slot;
      return [[id, NumberedEvsPosition.parse({ evsNumber, cassetteNumber, code })] as const];
    }),
  );
  // The tubes are passed in reverse, so the expected order only comes out if `placeTubes` sorts
  // them by number.
  return placeTubes(project, popId, tubes.reverse(), slots, evsNumbers)
    .map(({ group, evsNumber, cassetteNumber, code }) => `${group}:${evsNumber}.${cassetteNumber}${code}`)
    .join(' ');
}

// With 1B taken, EVS 2 has five free positions, so tubes 6 and 7 move on to EVS 5, which doesn't
// exist yet. In the second case tubes 2 and 3 hold 3B and 1A, which leaves 2A and 2B for tubes 1
// and 4.
it.each<[what: string, placed: string, ...asked: Parameters<typeof place>]>([
  ['in the order of EVS, cassette and side', '1:2.1A 2:2.2A 3:2.2B 4:2.3A 5:2.3B 6:5.1A 7:5.1B', 7, [2, 5]],
  [
    'around positions chosen by hand',
    '1:2.2A 2:2.3B 3:2.1A 4:2.2B',
    4,
    [2],
    { 2: [2, 3, 'B'], 3: [2, 1, 'A'] },
  ],
  ['and skips unavailable EVS', '1:2.1A 2:2.2A 3:2.2B 4:2.3A 5:2.3B 6:5.1A', 6, [1, 2, 3, 4, 5]],
])('fills free positions %s', (_, placed, ...asked) => {
  expect(place(...asked)).toBe(placed);
});

// The third case has no choice by hand: the sixth tube finds nothing left after the five free
// positions of EVS 2.
it.each<[what: string, code: string, ...asked: Parameters<typeof place>]>([
  ['a taken position', 'EVS_POSITION_OCCUPIED', 1, [2], { 1: [2, 1, 'B'] }],
  ['the same position for two tubes', 'EVS_POSITION_OCCUPIED', 2, [2], { 1: [2, 1, 'A'], 2: [2, 1, 'A'] }],
  ['more tubes than free positions', 'EVS_POSITION_OCCUPIED', 6, [2]],
  ['an EVS with unconfirmed occupancy', 'EVS_OCCUPANCY_UNKNOWN', 1, [2], { 1: [3, 1, 'A'] }],
  ['an EVS of another POP', 'EVS_OCCUPANCY_UNKNOWN', 1, [2], { 1: [1, 3, 'B'] }],
])('refuses %s', (_, code, ...asked) => {
  expect(() => place(...asked)).toThrow(code);
});

it('counts the free positions of existing and new EVS', () => {
  const describe = (number: number) => {
    const { state, freeCount, occupiedCount, slots } = describeEvs(project, popId, number);
    return [state, freeCount, occupiedCount, slots.length];
  };
  // The counts are 0 for an unavailable EVS, even if it has positions. EVS 5 is new, so it gets 3
  // cassettes with 2 positions each.
  expect([1, 2, 3, 5].map(describe)).toEqual([
    ['UNAVAILABLE', 0, 0, 0],
    ['EXISTING', 5, 1, 5],
    ['UNAVAILABLE', 0, 0, 0],
    ['NEW', 6, 0, 6],
  ]);
});
