/*
 * Empties one cell in row 2 of a sound concept and checks the German explanation of the resulting
 * error. The cases cover the general wording, the question for a cable's missing end and the
 * description of an incomplete splice.
 */
import { expect, test } from 'vitest';
import type { AnyColumn, SheetName } from '../../records/sheets.ts';
import { modelOf } from '../modelOf.ts';
import { changeCell } from '../samples/Concept.ts';
import { soundConcept } from '../samples/soundConcept.ts';
import { toImport } from '../samples/toImport.ts';
import { explainIssues } from './explainIssues.ts';

test.each<[sheet: SheetName, column: AnyColumn, told: string]>([
  [
    'KVz',
    'KvzId',
    'KVz 201, Kennung: Die Angabe fehlt. Andere Zeilen nennen KVz-1, aber so heißt hier keine. Bitte tragen Sie sie ein.',
  ],
  ['Cables', 'Designation', 'K-1, Bezeichnung: Die Angabe fehlt. Bitte tragen Sie sie ein.'],
  ['Connections', 'ToId', 'Bitte wählen Sie, wo HK 1 endet.'],
  [
    'SpliceMap',
    'OutgoingBd',
    'S-101 · M1: HK 1 HK-Bd 1 → VK 201 Bd — ist unvollständig. Es fehlt: abgehendes Bündel.',
  ],
])('names the detail that is missing in %s: %s', (sheet, column, told) => {
  const draft = toImport(changeCell(soundConcept, sheet, 2, column, ''));
  const issues = modelOf(draft, 'de').issues.filter(({ severity }) => severity === 'ERROR');
  // An empty cell may cause several errors, so it's enough that one of the explanations matches
  // the expected text exactly.
  expect(issues.map(explainIssues(draft, 'de'))).toContain(told);
});
