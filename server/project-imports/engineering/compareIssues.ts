import type { ImportIssue } from '../../../src/core/contracts/importModel.ts';
import { groupBy } from '../../../src/core/display/groupBy.ts';
import type { WorkbookEdits } from '../../records/workbookChanges.ts';
import { findingId, letterIn, placesOf } from '../findings.ts';
import { idOfRow } from '../workbook/recordIds.ts';
import type { IssueCode } from '../writeIssue.ts';

/**
 * Issues that can't occur in any real network. All others only mean that something is unfinished, and can be
 * resolved step by step.
 */
const impossible: ReadonlySet<string> = new Set<IssueCode>([
  'VALUE_MISSING',
  'ADDRESS_MISSING',
  'VALUE_REPEATED',
  'VALUE_TOO_LONG',
  'VALUE_UNKNOWN',
  'NUMBER_UNREADABLE',
  'NUMBER_AMBIGUOUS',
  'NUMBER_SHARED',
  'DATE_FOR_NAME',
  'DITTO_MARK',
  'ERROR_VALUE',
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

/** Issues between two rows. They are reported for the lower row, even if the edit was made in the upper one. */
const contested: ReadonlySet<string> = new Set<IssueCode>([
  'VALUE_REPEATED',
  'AMBIGUOUS_CABLE_CONNECTION',
  'TUBE_USED_TWICE',
  'DUPLICATE_EVS_POSITION',
]);

interface IssueChanges {
  /** Impossible states that the edits would cause. */
  readonly obstacles: readonly ImportIssue[];
  /** Other issues that the edits would add. */
  readonly open: readonly ImportIssue[];
  readonly resolvedCount: number;
}

/** Compares the issues that block an import before and after edits. */
export function compareIssues(
  before: readonly ImportIssue[],
  after: readonly ImportIssue[],
  edits: WorkbookEdits,
): IssueChanges {
  const blockingBefore = before.filter(isBlocking);
  const blockingAfter = after.filter(isBlocking);
  const obstacles = findObstacles(blockingBefore, blockingAfter, edits);
  const known = groupBy(blockingBefore, kindOf);
  const knownIds = new Set(blockingBefore.map(findingId));
  const left = groupBy(blockingAfter, kindOf);
  return {
    obstacles,
    open: [...left].flatMap(([kind, issues]) => {
      const isKnown = (issue: ImportIssue) => knownIds.has(findingId(issue));
      const newestLast = [...issues.filter(isKnown), ...issues.filter((issue) => !isKnown(issue))];
      const newest = newestLast.slice(known.get(kind)?.length ?? 0);
      // An issue about several rows gets another object when its first row is resolved, but keeps its id.
      return newest.filter((issue) => !isKnown(issue) && !obstacles.includes(issue));
    }),
    resolvedCount: [...known].reduce(
      (count, [kind, issues]) => count + Math.max(0, issues.length - (left.get(kind)?.length ?? 0)),
      0,
    ),
  };
}

/**
 * Only checks the edited rows, and their sheets for `contested` issues. Elsewhere edits can only reveal older
 * mistakes, as when a cable gets its missing end.
 */
function findObstacles(
  before: readonly ImportIssue[],
  after: readonly ImportIssue[],
  { cells, addedRows }: WorkbookEdits,
): ImportIssue[] {
  const sheets = new Set([...cells, ...addedRows].map(({ sheet }) => sheet));
  const added = new Set(addedRows.map(idOfRow));
  const editedRows = new Set([...cells, ...addedRows].map(idOfRow));
  const editedCells = new Set(cells.map((cell) => `${idOfRow(cell)} ${cell.column}`));
  const known = new Set(
    before.flatMap((issue) => placesOf(issue).map((at) => `${issue.code} ${idOfRow(at)}`)),
  );
  return after.filter((issue) => {
    const { code } = issue;
    if (!impossible.has(code)) return false;
    const isMissing = code.endsWith('_MISSING');
    return placesOf(issue).some((at) => {
      const row = idOfRow(at);
      // A new record may be incomplete, and a cable may lack an end, until the user knows more.
      if (isMissing && (added.has(row) || at.sheet === 'Connections')) return false;
      const isNear = editedRows.has(row) || (contested.has(code) && sheets.has(at.sheet));
      return isNear && (!known.has(`${code} ${row}`) || editedCells.has(`${row} ${letterIn(issue)}`));
    });
  });
}

function isBlocking({ severity }: ImportIssue): boolean {
  return severity === 'ERROR' || severity === 'REVIEW_REQUIRED';
}

function kindOf({ code, objectKey = '' }: ImportIssue): string {
  return `${code} ${objectKey}`;
}
