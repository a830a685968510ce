/*
 * Checks the initial input of the POP form and the choice of cables that are linked to the POP.
 * The form cases vary the first POP of the test workspace, and the cable cases vary its first
 * cable, so each case spells out just what matters to it.
 */
import { expect, test } from 'vitest';
import type { EngineeringCable, EngineeringPop } from '../../core/contracts/engineeringWorkspace.ts';
import { findTrunks, linkTrunks, readPop } from './popDraft.ts';
import { testReview, testWorkspace } from './reviewFixtures.ts';

const [pop] = testWorkspace.pops as [EngineeringPop];
const [trunk] = testWorkspace.cables as [EngineeringCable];

// A provisional POP keeps its address but shows no number, so the user has to enter one. Its empty
// city is filled with the town of the project.
test('fills the form of the POP with the data of the import, or only with the town of the project', () => {
  const read = (pops: readonly EngineeringPop[]) =>
    readPop({ ...testReview, workspace: { ...testWorkspace, pops } });
  expect(read([{ ...pop, isProvisional: true, city: '' }])).toMatchObject({
    ...{ number: '', address: 'Bahnhofstraße 1', city: 'Musterstadt' },
  });
  expect(read([])).toEqual({ number: '', physicalType: 'POP', address: '', city: 'Musterstadt', note: '' });
});

// "Hinterhaus" isn't mistaken for a town, because the project's town stands in for the empty city
// and doesn't match it. With "Altstadt" in the address and "Neustadt" as the city, both stay,
// since the user has to decide.
test.each<[address: string, city: string, shown: [address: string, city: string]]>([
  ['Bahnhofstraße 1, Altstadt', 'Altstadt', ['Bahnhofstraße 1', 'Altstadt']],
  ['Bahnhofstraße 1, 12345 Altstadt', '', ['Bahnhofstraße 1, 12345', 'Altstadt']],
  ['Bahnhofstraße 1, Hinterhaus', '', ['Bahnhofstraße 1, Hinterhaus', 'Musterstadt']],
  ['Bahnhofstraße 1, 12345 Altstadt', 'Neustadt', ['Bahnhofstraße 1, 12345 Altstadt', 'Neustadt']],
])('shows the town of the address "%s" and the city "%s" only once', (address, city, shown) => {
  const workspace = { ...testWorkspace, pops: [{ ...pop, address, city }] };
  const fields = readPop({ ...testReview, workspace });
  expect([fields.address, fields.city]).toEqual(shown);
});

test('offers the cables that may begin at the POP, and links those that do', () => {
  // A count of 0 rules out the dependent EVS as a reason to offer a cable, so those cables depend
  // on their start alone.
  const cables = [
    { ...trunk, id: 'fed by a closure', fromType: 'Muffe' },
    { ...trunk, id: 'without a start', fromType: '', hasMissingFrom: true, dependentEvsCount: 0 },
    { ...trunk, id: 'from a missing closure', fromType: 'MUFFE', hasMissingFrom: true, dependentEvsCount: 0 },
    { ...trunk, id: 'from the POP', fromType: 'Mfg', dependentEvsCount: 0 },
    { ...trunk, id: 'elsewhere', fromType: 'KVZ', dependentEvsCount: 0 },
  ];
  const trunks = findTrunks({ ...testWorkspace, cables });
  const link = (...ticks: [string, boolean][]) => linkTrunks(trunks, new Map(ticks));
  expect(trunks.map(({ id }) => id)).toEqual([
    ...['fed by a closure', 'without a start', 'from a missing closure', 'from the POP'],
  ]);
  expect(link()).toEqual(['without a start', 'from the POP']);
  // Untouched cables come first, then the checked ones in the order of the ticks. An id that no
  // offered cable has is dropped, even if it is checked.
  expect(link(['without a start', false], ['fed by a closure', true], ['gone by now', true])).toEqual([
    ...['from the POP', 'fed by a closure'],
  ]);
});
