import { z } from 'zod';
import type { ImportIssue } from '../../../src/core/contracts/importModel.ts';
import { groupBy } from '../../../src/core/display/groupBy.ts';
import type { WorkbookEdits } from '../workbook/WorkbookChange.ts';
import type { IssueCode } from '../writeIssue.ts';

/** What can't be so in any network. Everything else is merely unfinished, and may be settled step by step. */
const impossible: ReadonlySet<string> = new Set<IssueCode>([
  'VALUE_MISSING',
  'ADDRESS_MISSING',
  'VALUE_REPEATED',
  'VALUE_TOO_LONG',
  'VALUE_UNKNOWN',
  'NUMBER_UNREADABLE',
  'REFERENCE_NOT_FOUND',
  'POP_REFERENCE_NOT_FOUND',
  'REZIZ_COUNT_UNREADABLE',
  'UNKNOWN_CABLE_COLOR',
  'UNKNOWN_MICRODUCT_COLOR',
  'CABLE_IDENTIFIER_TOO_LONG',
  'AMBIGUOUS_CABLE_CONNECTION',
  'INVALID_CONNECTION_ORIENTATION',
  'REVERSED_CONNECTION_ORIENTATION',
  'CONNECTION_TYPE_MISMATCH',
  'KVZ_LOOP_CYCLE_DETECTED',
  'UNKNOWN_SPLICE_STATUS',
  'EVS_HK_BD_OUT_OF_RANGE',
  'CABLE_NOT_AT_PLACE',
  'TUBE_USED_TWICE',
  'SPLICE_LEADS_NOWHERE',
  'SPLICE_KVZ_MISMATCH',
  'DUPLICATE_EVS_POSITION',
  'AMBIGUOUS_EVS_VALUE',
  'MULTIPLE_POP_NOT_SUPPORTED',
]);

interface IssueChanges {
  /** Impossible things that the edits bring about. */
  readonly obstacles: readonly ImportIssue[];
  /** What else will have to be settled then. */
  readonly open: readonly ImportIssue[];
  readonly resolvedCount: number;
}

/** What edits do to the findings that block an import. */
export function compareIssues(
  before: readonly ImportIssue[],
  after: readonly ImportIssue[],
  edits: WorkbookEdits,
): IssueChanges {
  const blockingBefore = before.filter(isBlocking);
  const blockingAfter = after.filter(isBlocking);
  const obstacles = findObstacles(blockingBefore, blockingAfter, edits);
  const known = groupBy(blockingBefore, kindOf);
  const left = groupBy(blockingAfter, kindOf);
  return {
    obstacles,
    open: [...left].flatMap(([kind, issues]) =>
      issues.slice(known.get(kind)?.length ?? 0).filter((issue) => !obstacles.includes(issue)),
    ),
    resolvedCount: [...known].reduce(
      (count, [kind, issues]) => count + Math.max(0, issues.length - (left.get(kind)?.length ?? 0)),
      0,
    ),
  };
}

/**
 * Only in the sheets that are edited: elsewhere an edit can at most bring to light what was wrong before, when a cable
 * gets the end that it lacked.
 */
function findObstacles(
  before: readonly ImportIssue[],
  after: readonly ImportIssue[],
  { cells, addedRows }: WorkbookEdits,
): ImportIssue[] {
  const sheets = new Set<unknown>([...cells, ...addedRows].map(({ sheet }) => sheet));
  const known = new Set(before.flatMap(listPlaces));
  const edited = new Set(cells.map(({ sheet, row, column }) => `${sheet}!${column}${row}`));
  const added = new Set(addedRows.map(({ sheet, row }) => `${sheet}!${row}`));
  return after.filter((issue) => {
    if (!impossible.has(issue.code) || !sheets.has(issue.lineage?.sheet)) return false;
    // A new record may well lack something that is still to be found out.
    if (issue.code.endsWith('_MISSING') && added.has(issue.lineage?.sourceKey ?? '')) return false;
    return listPlaces(issue).some((place) => !known.has(place)) || edited.has(cellOf(issue));
  });
}

function isBlocking({ severity }: ImportIssue): boolean {
  return severity === 'ERROR' || severity === 'REVIEW_REQUIRED';
}

function kindOf({ code, objectKey = '' }: ImportIssue): string {
  return `${code} ${objectKey}`;
}

/** The cells that an issue is about, each with what is wrong there. */
function listPlaces({ code, objectKey, lineage, details }: ImportIssue): string[] {
  const rows: readonly unknown[] = Array.isArray(details?.rows) ? details.rows : [lineage?.rowNumber];
  return rows.map((row) => [code, lineage?.sheet ?? objectKey, row].join(' '));
}

/** The one to look at first. */
function cellOf({ lineage, details }: ImportIssue): string {
  const fields = z.array(z.object({ column: z.string() })).safeParse(details?.fields);
  return `${lineage?.sheet}!${fields.data?.[0]?.column}${lineage?.rowNumber}`;
}
