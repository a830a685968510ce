import type { ImportIssue, ImportModel } from '../../../src/core/contracts/importModel.ts';
import type { RowPlace } from '../../records/workbookChanges.ts';
import { needsConfirmation, placesOf } from '../findings.ts';
import { idOfRow } from '../workbook/recordIds.ts';

/** Returns the mistakes in the given rows that have to be corrected, since a confirmation can't resolve them. */
export function findMistakes({ issues }: ImportModel, rows: readonly RowPlace[]): ImportIssue[] {
  const asked = new Set(rows.map(idOfRow));
  return issues.filter(
    (issue) =>
      issue.requiresResolutionBeforeApply &&
      !needsConfirmation(issue) &&
      placesOf(issue).some((place) => asked.has(idOfRow(place))),
  );
}
