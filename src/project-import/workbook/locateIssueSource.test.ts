import { expect, it } from 'vitest';
import { Lineage } from '../../core/contracts/importModel.ts';
import { locateIssueSource, searchForIssue } from './locateIssueSource.ts';
import { LEGACY_SHEET_NAMES, listSheets, type SheetList, UNIVERSAL_SHEET_NAMES } from './sheetNames.ts';

type Issue = Parameters<typeof locateIssueSource>[0];

const [dashboard, cabinets, manholes, cables, splices, cassettes] = LEGACY_SHEET_NAMES;
const lineage = (sheet: string, rowNumber?: number) =>
  Lineage.parse({ sourceType: 'EXCEL', sourceKey: 'A', sheet, rowNumber });

it.each<[string, SheetList, Issue, unknown[]]>([
  ['a cabinet', UNIVERSAL_SHEET_NAMES, { code: 'X', objectKey: 'kvz:1' }, ['KVz']],
  ['a cabinet of the older workbook', LEGACY_SHEET_NAMES, { code: 'X', objectKey: 'kvz:1' }, [cabinets]],
  ['a closure there', LEGACY_SHEET_NAMES, { code: 'X', objectKey: 'muffe:1' }, [manholes]],
  ['a manhole there', LEGACY_SHEET_NAMES, { code: 'X', objectKey: 'schacht:1' }, [manholes]],
  ['a cable there', LEGACY_SHEET_NAMES, { code: 'X', objectKey: 'cable:1' }, [cables]],
  ['an EVS there', LEGACY_SHEET_NAMES, { code: 'X', objectKey: 'evs:1' }, [cassettes]],
  ['a POP there', LEGACY_SHEET_NAMES, { code: 'X', objectKey: 'pop:1' }, [dashboard]],
  ['a splice plan there', LEGACY_SHEET_NAMES, { code: 'X', objectKey: 'muffe-plan:1' }, [splices]],
  [
    'a splice plan, which has no sheet',
    UNIVERSAL_SHEET_NAMES,
    { code: 'X', objectKey: 'pop-1' },
    ['ProjectInfo'],
  ],
  ['an unallocated tube', UNIVERSAL_SHEET_NAMES, { code: 'UNALLOCATED_TUBE' }, ['SpliceMap']],
  [
    'one at the POP',
    UNIVERSAL_SHEET_NAMES,
    { code: 'UNALLOCATED_TUBE', details: { scope: 'POP' } },
    ['EVSSpliceMap'],
  ],
  ['one of a POP', UNIVERSAL_SHEET_NAMES, { code: 'UNALLOCATED_TUBE', objectKey: 'pop:1' }, ['EVSSpliceMap']],
  [
    'one in the older workbook',
    LEGACY_SHEET_NAMES,
    { code: 'UNALLOCATED_TUBE', details: { scope: 'POP' } },
    [splices],
  ],
  [
    'the row that the source names, and the cell that the details name',
    UNIVERSAL_SHEET_NAMES,
    { code: 'X', lineage: lineage('EVS', 4), details: { sheet: 'KVz', fields: [{ column: 'C', value: 3 }] } },
    ['EVS', 4, 'C'],
  ],
  [
    'the row of the details before that of the source',
    UNIVERSAL_SHEET_NAMES,
    { code: 'X', lineage: lineage('EVS', 4), details: { row: 7 } },
    ['EVS', 7],
  ],
  [
    'the next place when a sheet can’t be corrected',
    UNIVERSAL_SHEET_NAMES,
    { code: 'X', lineage: lineage('Notizen', 4), objectKey: 'evs:2' },
    ['EVS', 4],
  ],
  [
    'the sheet where an orphaned tube is missing, without the row of its cable',
    UNIVERSAL_SHEET_NAMES,
    { code: 'ORPHAN_CABLE_TUBE', lineage: lineage('Cables', 4), details: { sheet: 'SpliceMap', row: 9 } },
    ['SpliceMap'],
  ],
  [
    'the row of an orphaned tube that has one',
    UNIVERSAL_SHEET_NAMES,
    { code: 'ORPHAN_CABLE_TUBE', lineage: lineage('Cables', 4), details: { sheet: 'Cables' } },
    ['Cables', 4],
  ],
  [
    'details that can’t be read',
    UNIVERSAL_SHEET_NAMES,
    { code: 'X', details: { row: 'x', fields: 3 } },
    ['ProjectInfo'],
  ],
])('finds the place of an issue: %s', (_, sheets, issue, [sheet, row, column]) => {
  expect(locateIssueSource(issue, sheets)).toEqual({ sheet, row, column });
});

it.each([
  [
    'the cable of the source',
    { objectKey: 'cable:K-1', details: { cableSourceId: 'K-7', cableDesignation: 'VK 1' } },
    'K-7',
  ],
  ['else its name', { objectKey: 'cable:K-1', details: { cableDesignation: 'VK 1' } }, 'VK 1'],
  ['else the object', { objectKey: 'muffe:M:12' }, '12'],
  ['nothing for a key without an object', { objectKey: 'pop-1' }, ''],
])('searches for the rows of an issue by %s', (_, issue, expected) => {
  expect(searchForIssue(issue)).toBe(expected);
});

it.each([
  ['in the workbook’s order, without those it can’t correct', ['EVS', 'Notizen', 'PoP'], ['EVS', 'PoP']],
  ['of the older workbook when it knows none', ['Notizen'], LEGACY_SHEET_NAMES],
  ['of the older workbook when none are told', undefined, LEGACY_SHEET_NAMES],
])('offers the sheets %s', (_, sheetNames, expected) => {
  expect(listSheets({ sheetNames })).toEqual(expected);
});
