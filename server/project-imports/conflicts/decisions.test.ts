/*
 * Tests decisions about conflicts from the form to the import: the form's initial values become a
 * decision, which is then carried out on a faulty sample. The conflicts are described once while
 * the file loads, since they supply the test cases as well as the state to compare with.
 */
import { expect, test } from 'vitest';
import { ConflictDecision } from '../../../src/core/contracts/importWorkbook.ts';
import {
  beginFields,
  beginSlotRows,
  describeDecision,
} from '../../../src/project-import/conflicts/describeDecision.ts';
import { faultyConcept } from '../samples/faultyConcept.ts';
import { toImport } from '../samples/toImport.ts';
import { decideConflict } from './decideConflict.ts';
import { describeConflicts } from './describeConflicts.ts';

const change = { userId: 'user-1', at: '2026-05-04T09:00:00.000Z', newId: () => 'id' };
const set = describeConflicts(toImport(faultyConcept), 'de');
const offered = set.conflicts.flatMap((conflict) =>
  (['CONFIRM_EXISTING', 'SET_RESERVE_NO_POP', 'ASSIGN_POP_SPLICE'] as const)
    .filter((kind) => conflict.allowedActions.includes(kind))
    .map((kind) => ({ kind, id: conflict.conflictId, conflict })),
);

test.each(offered)('$kind resolves $id with the initial values of the form', ({ kind, id, conflict }) => {
  const fields = { ...beginFields(conflict), reason: 'Laut Plan', isOtherCableConfirmed: true };
  const decision = describeDecision(kind, conflict, set, fields, beginSlotRows(conflict, set));
  // A string takes the place of a decision that couldn't be made. Throwing it puts its text into
  // the test report.
  if (typeof decision === 'string') throw new Error(decision);
  // Each case needs an import of its own, because `decideConflict` changes the draft.
  const draft = toImport(faultyConcept);
  const state = { expectedVersion: draft.version, expectedModelHash: '' };
  decideConflict(draft, change, ConflictDecision.parse({ ...state, ...decision }), 'de');
  const left = describeConflicts(draft, 'de').conflicts.map(({ conflictId }) => conflictId);
  expect(left).not.toContain(id);
  // A decision must not replace one conflict with another, so the ids that are left have to be
  // among the initial ones.
  expect(left.filter((known) => !set.conflicts.some(({ conflictId }) => conflictId === known))).toEqual([]);
});

test('allows all kinds of decisions for at least one conflict', () => {
  expect(Math.max(...set.conflicts.map(({ allowedActions }) => allowedActions.length))).toBe(5);
});

test('lists each free position with the cables that use the rest of its EVS', () => {
  const slots = set.freeEvsSlots.map(({ evsNumber, cassetteNumber, positionCode, occupiedByCables = [] }) =>
    [`${evsNumber}.${cassetteNumber}${positionCode}`, ...occupiedByCables].join(' '),
  );
  // The label 2.3A stands for EVS 2, cassette 3, position A, and the cables on that EVS follow.
  // Both free positions of EVS 2 therefore name the same cables.
  expect(slots.slice(0, 3)).toEqual(['1.3B HK 1', '2.3A HK 1 VK 402', '2.3B HK 1 VK 402']);
  expect(slots.at(-1)).toBe('4.3B');
});
