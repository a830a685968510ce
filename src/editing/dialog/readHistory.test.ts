/*
 * Checks what `readHistory` makes of raw history entries: whether an error report is still open,
 * which plan a change links to and which differences it shows.
 */
import { expect, it } from 'vitest';
import type { HistoryEntry } from '../../core/contracts/history.ts';
import { readHistory } from './readHistory.ts';

const entry = { createdAt: '2026-03-02T09:14:00Z', actor: { name: 'Jana Vogt' } };

/**
 * Wraps the entries in minimal edit info. Each gets an id by its position and a neutral action,
 * which its own properties override. Only a SpliceAssignment has a `popId`, since its link leads
 * to the page of the POP.
 */
function read(kind: 'Kvz' | 'Muffe' | 'SpliceAssignment', history: readonly Partial<HistoryEntry>[]) {
  const row = { version: 1, popId: kind === 'SpliceAssignment' ? 'pop' : undefined };
  const entries = history.map((own, index) => ({ id: `e${index}`, action: 'X', ...entry, ...own }));
  const info = { row, fields: [], choices: {}, canEdit: true, manual: null, history: entries };
  return readHistory({ projectId: 'p', kind, id: 'own' }, info);
}

it('an error report is open until another entry refers to it', () => {
  const reports = [
    { id: 'r1', action: 'ERROR_REPORTED' },
    { id: 'r2', action: 'ERROR_REPORTED' },
  ];
  // The entry refers to r1 by `reportId`, which closes that report and leaves r2 open. It isn't an
  // open report itself.
  const dealtWith = { action: 'ERROR_REPORT_STATUS_CHANGED', changes: { reportId: 'r1' } };
  expect(read('Kvz', [dealtWith, ...reports]).map(({ isOpenReport }) => isOpenReport)).toEqual([
    false,
    false,
    true,
  ]);
});

it('links a change to the plan revision that it has created or changed', () => {
  const proposed = { action: 'TECHNICAL_CORRECTION', changes: { revisionId: 'rev', reason: 'Falsch' } };
  expect(read('Muffe', [proposed])).toMatchObject([
    { planRoute: '/projects/p/muffen/own?tab=splice&plan=rev', isProposed: true, reason: 'Falsch' },
  ]);
  // Only the state before the change names the plan here, so the link has to be found there.
  const removed = { changes: { before: { planId: 'old' } } };
  expect(read('SpliceAssignment', [removed])).toMatchObject([
    { planRoute: '/projects/p/pops/pop?tab=plan&plan=old', isProposed: false },
  ]);
});

it('ignores malformed values and secrets in an entry', () => {
  // The reason and `before` have the wrong type and are dropped, while the readable `after` still
  // yields its note.
  const changes = { reason: 4, before: 'x', after: { note: 'a', tokenHash: 'b' } };
  const [read1] = read('Kvz', [{ changes }]);
  expect(read1).toMatchObject({ reason: undefined, differences: [{ field: 'note', after: 'a' }] });
  expect(read1?.differences).toHaveLength(1);
  expect(read('Kvz', [{ changes: null }])).toMatchObject([{ differences: [] }]);
});
