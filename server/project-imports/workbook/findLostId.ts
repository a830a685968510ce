import type { ImportIssue } from '../../../src/core/contracts/importModel.ts';
import { columnAt, type Sheets } from '../../records/sheets.ts';
import { letterIn, placesOf } from '../findings.ts';
import type { RecordSheet } from '../recordKeys.ts';
import { referencedSheet } from './referencedSheet.ts';

/** Returns the id of the missing record to which rows refer, if the issue is about such an id. */
export function findLostId(
  sheets: Sheets,
  issue: ImportIssue,
): { readonly sheet: RecordSheet; readonly id: string } | undefined {
  const [place] = placesOf(issue);
  const letter = letterIn(issue);
  if (issue.code !== 'REFERENCE_NOT_FOUND' || !place || letter === undefined) return undefined;
  const row = sheets[place.sheet].find((known) => known.row === place.row);
  const column = columnAt(place.sheet, letter);
  const sheet = row && column && referencedSheet(place.sheet, column, row);
  return sheet && { sheet, id: row.cells[letter]?.trim() ?? '' };
}
