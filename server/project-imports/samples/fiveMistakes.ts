/*
 * Folds the list of cell replacements over the sound concept, so each entry changes the result of
 * the one before it. The tuples are spread into changeCell, so their order must match its
 * parameters.
 */
import type { AnyColumn, SheetName } from '../../records/sheets.ts';
import { type Concept, changeCell } from './Concept.ts';
import { soundConcept } from './soundConcept.ts';

export const mistakes: readonly [sheet: SheetName, row: number, column: AnyColumn, value: string][] = [
  ['KVz', 3, 'Address', ''],
  ['Muffe', 3, 'SchachtId', 'S-9'],
  ['Cables', 5, 'MicroductColor', 'neongelb'],
  ['Connections', 3, 'ReviewStatus', 'REVIEW_REQUIRED'],
  ['SpliceMap', 3, 'SpliceType', 'SPLEISS'],
];

/** The sound concept with five mistakes, each in another sheet. */
export const conceptWithMistakes = mistakes.reduce<Concept>(
  (concept, mistake) => changeCell(concept, ...mistake),
  soundConcept,
);
