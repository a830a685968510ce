/*
 * Replays the workbook corrections of an import over its uploaded rows and turns each one into a
 * history entry. The rows are opened once and shared by all entries: for each change, listCells
 * reads the old values from them, then applyEdits moves them on to the state that the next change
 * starts from. The changes therefore have to be passed in the order in which they were made, and
 * only the finished list is reversed.
 */
import { DecisionKind, type RevisionHistoryEntry } from '../../../src/core/contracts/importWorkbook.ts';
import { columnAt, type SheetName } from '../../records/sheets.ts';
import type { WorkbookEdits } from '../../records/workbookChanges.ts';
import { writeSentence } from '../../records/writeSentence.ts';
import type { Records } from '../../Store.ts';
import type { FullImport } from '../modelOf.ts';
import type { IssueLanguage } from '../writeIssue.ts';
import { applyEdits, type OpenSheets, openSheets } from './correctSheets.ts';

/** Lists all corrections of a workbook, newest first, with the old and new values of the cells. */
export function describeHistory(
  { users }: Pick<Records, 'users'>,
  { source, changes }: FullImport,
  language: IssueLanguage,
): RevisionHistoryEntry[] {
  const rows = openSheets(source.sheets);
  return changes
    .flatMap((change): RevisionHistoryEntry[] => {
      // Changes of other kinds don't alter the rows here, just as correctSheets passes over them.
      if (change.kind !== 'WORKBOOK') return [];
      const { userId, at, version, action, objectLabel, summary, reason, edits, errorCounts } = change;
      const actor = users.get(userId);
      const told = writeSentence(language, summary);
      // An action that isn't a DecisionKind gives undefined here instead of throwing, and its
      // entry then has no actionKind.
      const actionKind = DecisionKind.safeParse(action).data;
      // Most sentences already name their object.
      const isNamed = objectLabel === null || (actionKind === undefined && told.includes(objectLabel));
      // This has to come before applyEdits. Afterwards the rows would already hold the new values,
      // so an edited cell would have equal old and new values and be filtered out.
      const cells = listCells(rows, edits);
      applyEdits(rows, edits);
      return [
        {
          id: String(version),
          actionKind,
          action: told,
          objectLabel: isNamed ? undefined : objectLabel,
          actor: actor && { name: actor.name, login: actor.login },
          createdAt: at,
          reason: reason ?? undefined,
          changes: cells,
          revalidationResult: {
            previousErrorCount: errorCounts.before,
            errorCount: errorCounts.after,
          },
        },
      ];
    })
    .reverse();
}

function listCells(
  rows: OpenSheets,
  { cells, addedRows, removedRows }: WorkbookEdits,
): RevisionHistoryEntry['changes'] {
  // A row that doesn't exist yet counts as having no cells, so its old values become empty texts.
  const cellsOf = (sheet: SheetName, row: number) => rows[sheet].get(row)?.cells ?? {};
  const describe = (sheet: SheetName, row: number, column: string, oldValue: string, newValue: string) => {
    return { sheet, row, field: columnAt(sheet, column), oldValue, newValue };
  };
  // A removed row is listed cell by cell as well: one with "K-5" in column A gives the old value
  // "K-5" and an empty new value.
  const changes = [
    ...addedRows.flatMap(({ sheet, row, cells: added }) =>
      Object.entries(added).map(([column, value]) => describe(sheet, row, column, '', value)),
    ),
    ...cells.map(({ sheet, row, column, value }) =>
      describe(sheet, row, column, cellsOf(sheet, row)[column] ?? '', value),
    ),
    ...removedRows.flatMap(({ sheet, row }) =>
      Object.entries(cellsOf(sheet, row)).map(([column, value]) => describe(sheet, row, column, value, '')),
    ),
  ];
  // Clearing a formula without a stored result isn't shown, since the cell was already empty to the user.
  return changes.filter(({ oldValue, newValue }) => oldValue !== newValue);
}
