/*
 * Pins how issues are listed, filtered, grouped and turned into edits that confirm rows. The cases
 * share one list, built once and only read, so a new entry in it can change the expected counts.
 */
import { expect, it } from 'vitest';
import { type ImportIssue, Lineage } from '../../core/contracts/importModel.ts';
import { canConfirmTogether, confirmRows, groupIssues, type IssueFilter, listIssues } from './groupIssues.ts';
import { LEGACY_SHEET_NAMES, UNIVERSAL_SHEET_NAMES } from './sheetNames.ts';

const issue = (code: string, more: Partial<ImportIssue> = {}): ImportIssue => ({
  severity: 'ERROR',
  code,
  message: '',
  requiresResolutionBeforeApply: false,
  ...more,
});
const at = (sheet: string, rowNumber?: number) => ({
  lineage: Lineage.parse({ sourceType: 'EXCEL', sourceKey: 'A', sheet, rowNumber }),
});

/**
 * Code A stands here three times, twice among the errors and once among the warnings, which gives
 * 'A 3' unfiltered and 'A 1' for warnings.
 */
const issues = listIssues({
  errors: [
    issue('UNALLOCATED_TUBE'),
    issue('A', { objectKey: 'cable:K-7' }),
    issue('B', at('EVS')),
    issue('A'),
  ],
  warnings: [issue('C', { message: 'Kabel ohne Länge' }), issue('A')],
  infos: [issue('D')],
});

// UNALLOCATED_TUBE comes first in the list but last in the result. In the last case only the
// warning C contains the text, so the filter for errors leaves nothing.
it.each<[string, IssueFilter, string, string[]]>([
  ['by code, those caused by others last', 'ALL', '', ['A 3', 'B 1', 'C 1', 'D 1', 'UNALLOCATED_TUBE 1']],
  ['of one severity', 'WARNING', '', ['C 1', 'A 1']],
  ['by object', 'ALL', 'k-7', ['A 1']],
  ['by sheet', 'ALL', ' evs ', ['B 1']],
  ['that match both severity and search', 'ERROR', 'LÄNGE', []],
])('lists issues %s', (_, filter, search, expected) => {
  const groups = groupIssues(issues, filter, search);
  expect(groups.map(({ code, issues: found }) => `${code} ${found.length}`)).toEqual(expected);
});

it('confirms each row once, in the column that contains its status', () => {
  const waiting = listIssues({
    errors: [
      issue('X', at('SpliceMap', 4)),
      issue('X', { ...at('SpliceMap', 4), details: { fields: [{ column: 'J', value: '' }] } }),
      issue('X', at('PoP', 2)),
      issue('X', at('Connections', 3)),
      issue('X', at('EVS')),
    ],
    warnings: [],
    infos: [],
  });
  // Of the two issues in row 4, one names column J and the other gets J by default, so both give
  // one edit. The EVS issue has no row and gives none.
  const edits = confirmRows(waiting, UNIVERSAL_SHEET_NAMES);
  expect(edits.map(({ sheet, row, column, value }) => [sheet, row, column, value].join(' '))).toEqual([
    'SpliceMap 4 J CONFIRMED',
    'PoP 2 G CONFIRMED',
    'Connections 3 H CONFIRMED',
  ]);
});

it('offers to confirm rows together only if there are several and they need nothing else', () => {
  // The sliced issues carry other codes, as only the code of the group and their number count.
  const groupOf = (code: string, count: number) => ({
    code,
    isCascading: false,
    issues: issues.slice(0, count),
  });
  const waiting = 'SOURCE_SPLICE_REVIEW_REQUIRED';
  expect(canConfirmTogether(groupOf(waiting, 2), UNIVERSAL_SHEET_NAMES)).toBe(true);
  expect(canConfirmTogether(groupOf(waiting, 1), UNIVERSAL_SHEET_NAMES)).toBe(false);
  expect(canConfirmTogether(groupOf(waiting, 2), LEGACY_SHEET_NAMES)).toBe(false);
  expect(canConfirmTogether(groupOf('A', 2), UNIVERSAL_SHEET_NAMES)).toBe(false);
});
