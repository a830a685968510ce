/*
 * Checks how records with a wrong id in their own row are recognised, and that confirming the task
 * really repairs the import. Each case damages a sound concept, looks at the blockers from
 * `findGroups`, runs the confirmation on the draft and then reads the model again to see that no
 * error is left. Cases where the reference may be at fault must not offer a rename.
 */
import { expect, test } from 'vitest';
import type { AnyColumn, SheetName } from '../../records/sheets.ts';
import { modelOf } from '../modelOf.ts';
import { changeCell } from '../samples/Concept.ts';
import { soundConcept } from '../samples/soundConcept.ts';
import { toImport } from '../samples/toImport.ts';
import { suggestValues } from '../workbook/suggestValues.ts';
import { findGroups } from './findGroups.ts';
import { runAction } from './runAction.ts';

const change = { userId: 'user-1', at: '2026-05-04T09:00:00.000Z', newId: () => 'id' };

test('corrects all ids of a sheet together if the other sheets spell them differently', () => {
  // Turns K-1 into K1 in the Cables sheet alone; the other sheets still say K-1, so every
  // reference to a cable is lost at once.
  const Cables = soundConcept.Cables.map(([id, ...line]) => [String(id).replace('-', ''), ...line]);
  const draft = toImport({ ...soundConcept, Cables });
  const [task, ...others] = findGroups(draft, 'de').filter(({ severity }) => severity === 'BLOCKER');
  expect(others).toEqual([]);
  expect(task?.cause).toBe(
    'Andere Zeilen nennen K-1, K-2, K-3, K-4, …, im Blatt Cables steht aber K1, K2, K3, K4, …. Gemeint ist vermutlich: HK 1, HK 2, HK 3, VK 201, …',
  );
  runAction(draft, change, { kind: 'CONFIRM_REVIEW_GROUP', groupId: task?.id ?? '' }, 'de');
  // The model is read from the same draft that was passed to `runAction`, so the action has to
  // record its correction there.
  expect(modelOf(draft, 'de').issues.filter(({ severity }) => severity === 'ERROR')).toEqual([]);
});

// Where `meant` is undefined, a blocker is still expected, but of another type than
// RECORD_MISNAMED.
test.each<[sheet: SheetName, row: number, column: AnyColumn, written: string, meant: string | undefined]>([
  ['Cables', 3, 'CableId', 'K2', 'HK 2'],
  ['KVz', 3, 'KvzId', 'kvz 02', 'KVz 202'],
  ['Muffe', 4, 'MuffeId', 'M-33', 'S-103 · M3'],
  ['EVS', 3, 'EvsId', 'E 2', 'EVS 2'],
  // S-5 may be a manhole in its own right, and the row of S-2 missing.
  ['Schacht', 3, 'SchachtId', 'S-5', undefined],
  // Other rows use the right id, so the reference is wrong and not the record.
  ['SpliceMap', 4, 'OutgoingCableId', 'K2', undefined],
])(
  'corrects an id in its own row unless the mistake may be elsewhere: %s, row %i, %s: "%s"',
  (sheet, row, column, written, meant) => {
    const draft = toImport(changeCell(soundConcept, sheet, row, column, written));
    const tasks = findGroups(draft, 'de').filter(({ severity }) => severity === 'BLOCKER');
    // Comparing the whole list also proves that the one wrong cell causes a single blocker, not
    // one for each row that refers to it.
    expect(tasks.map(({ type, objectRef }) => type === 'RECORD_MISNAMED' && objectRef.label)).toEqual([
      meant ?? false,
    ]);
    const [{ id: groupId } = { id: '' }] = tasks;
    if (meant === undefined) return;
    runAction(draft, change, { kind: 'CONFIRM_REVIEW_GROUP', groupId }, 'de');
    expect(modelOf(draft, 'de').issues.filter(({ severity }) => severity === 'ERROR')).toEqual([]);
  },
);

test('doesn’t rename a record without references if the unknown id reads like that of another record', () => {
  // No row refers to KVz 11, and it is only one digit away from the KVz 1 written below, so it
  // could be mistaken for the record meant.
  const cabinet = ['KVz 11', 'KVz 211', 'Lindenweg 30', 'Musterstadt', 'Gr. 1', '', '', '', 1, 1, ''];
  const concept = { ...soundConcept, KVz: [...soundConcept.KVz, cabinet] };
  const draft = toImport(changeCell(concept, 'Connections', 5, 'ToId', 'KVz 1'));
  expect(findGroups(draft, 'de').map(({ type }) => type)).not.toContain('RECORD_MISNAMED');
  const { sheets } = draft.source;
  const suggestions = suggestValues(modelOf(draft, 'de').issues, sheets, 'Connections', sheets.Connections);
  // The connection is to be corrected instead, to the existing KVz-1.
  expect(suggestions).toEqual([{ row: 5, column: 'E', value: 'KVz-1' }]);
});
