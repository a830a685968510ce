/*
 * Checks the path from stored rows to form input and on to the actions that assign tubes or add a
 * unit, and also the suggested EVS numbers. Input that can't be sent yields a text key in place of
 * an action.
 */
import { expect, test } from 'vitest';
import type { EvsDistributionRow } from '../../../core/contracts/engineeringWorkspace.ts';
import { testWorkspace } from '../reviewFixtures.ts';
import {
  buildEvsAction,
  type EvsPlace,
  listEvsNumbers,
  type NewEvs,
  noNewEvs,
  readPlace,
} from './evsForm.ts';

/**
 * The first row left after skipping two per cable. The other tests use it as a template too.
 */
const [unspliced] = testWorkspace.evsByCable.flatMap(({ rows }) => rows.slice(2)) as [EvsDistributionRow];

test('fills the form with the first position for a tube that has none in the source', () => {
  const first = { hkBd: 3, evsNumber: '', cassetteNumber: 1, positionCode: 'A', reserveStatus: 'RESERVE' };
  expect(readPlace(unspliced)).toEqual(first);
  // An EVS number of 0 and a cassette of 5 count as missing, so the defaults take over.
  expect(readPlace({ ...unspliced, evsNumber: 0, cassetteNumber: 5 })).toEqual(first);
  // A row that has an EVS number but is marked UNASSIGNED becomes ACTIVE.
  const lost = { ...unspliced, evsNumber: 4, positionCode: 'B', reserveStatus: 'UNASSIGNED' } as const;
  expect(readPlace(lost)).toMatchObject({ evsNumber: '4', positionCode: 'B', reserveStatus: 'ACTIVE' });
});

const incomplete = 'projectImport.engineering.editors.evsIncomplete';

// Blank numbers are skipped, but at least one must be filled in, and a single invalid number stops
// the whole action. Several tubes may share a unit.
test.each<[readonly string[], readonly number[] | string]>([
  [['', '2', ''], [2]],
  [
    [' 3 ', '3', '4'],
    [3, 3, 4],
  ],
  [['', ' ', ''], incomplete],
  [['1', '1.5', ''], incomplete],
  [['1', '0', ''], incomplete],
  [['1', 'x', ''], incomplete],
])('assigns tubes to the entered EVS numbers %j', (typed, sent) => {
  // Each place gets its own tube number, counted from 1.
  const places = typed.map(
    (evsNumber, at): EvsPlace => ({ ...readPlace(unspliced), hkBd: at + 1, evsNumber }),
  );
  const action = buildEvsAction('assign', 'Cables-2', { places, newEvs: noNewEvs });
  // False when a text key is expected, and the action is then compared with that key.
  const assignments = Array.isArray(sent) && sent.map((evsNumber) => expect.objectContaining({ evsNumber }));
  expect(action).toEqual(assignments ? { kind: 'ASSIGN_EVS_BULK', cableId: 'Cables-2', assignments } : sent);
});

// A bad panel number and a bad EVS number give different texts.
test.each<[NewEvs, object | string]>([
  [
    { evsNumber: '3', panelNumber: '' },
    { kind: 'ADD_EVS', evsNumber: 3 },
  ],
  [
    { evsNumber: '3', panelNumber: '2' },
    { kind: 'ADD_EVS', evsNumber: 3, panelNumber: 2 },
  ],
  [{ evsNumber: '3', panelNumber: 'P2' }, 'validation'],
  [{ evsNumber: '0', panelNumber: '' }, 'projectImport.engineering.editors.evsNumberInvalid'],
  [{ evsNumber: '2.5', panelNumber: '' }, 'projectImport.engineering.editors.evsNumberInvalid'],
])('adds a unit from the input %j', (newEvs, sent) => {
  expect(buildEvsAction('add', 'Cables-2', { places: [], newEvs })).toEqual(sent);
});

test('suggests the numbers of existing and of entered units, each of them once', () => {
  const places = ['7', '1', '', '1.5', '7'].map((evsNumber) => ({ ...readPlace(unspliced), evsNumber }));
  // Nobody typed 2, so it comes from the existing units. The blank and 1.5 are left out, and 7
  // appears once although it was entered twice.
  expect(listEvsNumbers(testWorkspace.evsUnits, places)).toEqual([1, 2, 7]);
});
