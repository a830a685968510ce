/*
 * Turns the errors, warnings and infos of an import into one flat list, filters and groups that
 * list by code, and derives from it the edits that confirm rows. The list comes first, because the
 * filter compares the severity and the search text prepared in it. Whether rows may be confirmed
 * together is decided separately: `confirmRows` checks neither the code nor the number of issues.
 */
import type { ImportIssue, IssueSeverity } from '../../core/contracts/importModel.ts';
import type { CellEdit } from '../../core/contracts/importWorkbook.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { toSearchText } from '../../core/display/toSearchText.ts';
import { locateIssueSource } from './locateIssueSource.ts';
import type { SheetList } from './sheetNames.ts';

/** Errors that disappear once the errors that cause them have been corrected. */
export const CASCADING_ISSUE_CODES: readonly string[] = ['UNALLOCATED_TUBE', 'ORPHAN_CABLE_TUBE'];

/** Issues that only need a confirmation of their rows. */
export const BATCH_CONFIRM_CODES: readonly string[] = [
  'SOURCE_SPLICE_REVIEW_REQUIRED',
  'SOURCE_EVS_REVIEW_REQUIRED',
  'SOURCE_UNASSIGNED_TUBE',
  'SOURCE_CONNECTION_REVIEW_REQUIRED',
  'SOURCE_POP_REVIEW_REQUIRED',
];

export const ISSUE_FILTERS = ['ALL', 'ERROR', 'WARNING', 'INFO'] as const;
export type IssueFilter = (typeof ISSUE_FILTERS)[number];

export interface ListedIssue {
  readonly id: string;
  readonly issue: ImportIssue;
  readonly severity: IssueSeverity;
  /** The text that the search compares. */
  readonly text: string;
}

export interface IssueGroup {
  readonly code: string;
  readonly isCascading: boolean;
  readonly issues: readonly ListedIssue[];
}

/** Returns all issues of an import, the most severe first. */
export function listIssues({
  errors,
  warnings,
  infos,
}: Pick<ImportSession, 'errors' | 'warnings' | 'infos'>): readonly ListedIssue[] {
  const list = (severity: IssueSeverity, issues: readonly ImportIssue[]) =>
    issues.map((issue, at) => {
      const { code, message, objectKey = '', lineage } = issue;
      const text = toSearchText(`${code} ${message} ${objectKey} ${lineage?.sheet ?? ''}`);
      // The position is counted per severity, so the prefix keeps the ids apart: the first error
      // is ERROR-0, the first warning WARNING-0.
      return { id: `${severity}-${at}`, issue, severity, text };
    });
  return [...list('ERROR', errors), ...list('WARNING', warnings), ...list('INFO', infos)];
}

/** Groups the matching issues by code. Issues caused by others come last. */
export function groupIssues(
  issues: readonly ListedIssue[],
  filter: IssueFilter,
  search: string,
): readonly IssueGroup[] {
  // The search goes through the same conversion as the listed text, so that the two can be
  // compared. An empty search matches every text.
  const wanted = toSearchText(search).trim();
  const byCode = new Map<string, ListedIssue[]>();
  for (const listed of issues) {
    const { issue, severity, text } = listed;
    if ((filter !== 'ALL' && severity !== filter) || !text.includes(wanted)) continue;
    const found = byCode.get(issue.code);
    if (found) found.push(listed);
    else byCode.set(issue.code, [listed]);
  }
  const groups = [...byCode].map(([code, found]) => ({
    code,
    isCascading: CASCADING_ISSUE_CODES.includes(code),
    issues: found,
  }));
  // Both filters keep the order of the map, where codes stand by their first matching issue.
  // Within each half, a group that starts with an error therefore precedes one that starts with a
  // warning.
  return [
    ...groups.filter(({ isCascading }) => !isCascading),
    ...groups.filter((group) => group.isCascading),
  ];
}

/**
 * Five errors, two of them ORPHAN_CABLE_TUBE, give primary 3 and cascading 2.
 */
export function countErrors({ errors }: Pick<ImportSession, 'errors'>) {
  const cascading = errors.filter(({ code }) => CASCADING_ISSUE_CODES.includes(code)).length;
  return { primary: errors.length - cascading, cascading };
}

export function canConfirmTogether({ code, issues }: IssueGroup, sheets: SheetList): boolean {
  return BATCH_CONFIRM_CODES.includes(code) && sheets.includes('SpliceMap') && issues.length > 1;
}

/** Returns the edits that confirm the row of each issue, without duplicates. */
export function confirmRows(issues: readonly ListedIssue[], sheets: SheetList): readonly CellEdit[] {
  const edits = issues.flatMap(({ issue }): CellEdit[] => {
    // `sheet` has to be taken out before `column`, whose default reads it. The default applies
    // only if the issue names no column.
    const { sheet, row, column = statusColumn(sheet) } = locateIssueSource(issue, sheets);
    return row === undefined ? [] : [{ sheet, row, column, value: 'CONFIRMED' }];
  });
  // Equal edits give equal JSON because all are built with the same key order. The map keeps one
  // of each, at its first position.
  return [...new Map(edits.map((edit) => [JSON.stringify(edit), edit])).values()];
}

function statusColumn(sheet: SheetList[number]): string {
  if (sheet === 'PoP') return 'G';
  return sheet === 'Connections' ? 'H' : 'J';
}
