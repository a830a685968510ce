/*
 * Checks where an issue is placed in the workbook, what to search for to find its rows, and which
 * sheets an import offers. The cases cover universal and legacy workbooks, since the same object
 * key can lead to different sheets in them. Expected places are written as short lists of sheet,
 * row and column.
 */
import { expect, it } from 'vitest';
import { Lineage } from '../../core/contracts/importModel.ts';
import { locateIssueSource, searchForIssue } from './locateIssueSource.ts';
import { LEGACY_SHEET_NAMES, listSheets, type SheetList, UNIVERSAL_SHEET_NAMES } from './sheetNames.ts';

type Issue = Parameters<typeof locateIssueSource>[0];

/**
 * Takes the names by position, so the order of the legacy list matters: a sheet inserted before
 * the sixth would shift these names and the expectations built on them.
 */
const [dashboard, cabinets, manholes, cables, splices, cassettes] = LEGACY_SHEET_NAMES;
const lineage = (sheet: string, rowNumber?: number) =>
  Lineage.parse({ sourceType: 'EXCEL', sourceKey: 'A', sheet, rowNumber });

// Candidate sheets are tried in order, and names outside the workbook are skipped: 'Notizen' gives
// way to EVS, found by the prefix 'evs:', while row 4 still comes from the source. The key 'pop-1'
// has no universal sheet, so the first sheet remains. For the orphaned tube, SpliceMap differs
// from Cables, so even row 9 of the details is dropped; with Cables in both, row 4 stays.
it.each<[string, SheetList, Issue, unknown[]]>([
  ['a cabinet', UNIVERSAL_SHEET_NAMES, { code: 'X', objectKey: 'kvz:1' }, ['KVz']],
  ['a cabinet in a legacy workbook', LEGACY_SHEET_NAMES, { code: 'X', objectKey: 'kvz:1' }, [cabinets]],
  ['a closure in a legacy workbook', LEGACY_SHEET_NAMES, { code: 'X', objectKey: 'muffe:1' }, [manholes]],
  ['a manhole in a legacy workbook', LEGACY_SHEET_NAMES, { code: 'X', objectKey: 'schacht:1' }, [manholes]],
  ['a cable in a legacy workbook', LEGACY_SHEET_NAMES, { code: 'X', objectKey: 'cable:1' }, [cables]],
  ['an EVS in a legacy workbook', LEGACY_SHEET_NAMES, { code: 'X', objectKey: 'evs:1' }, [cassettes]],
  ['a POP in a legacy workbook', LEGACY_SHEET_NAMES, { code: 'X', objectKey: 'pop:1' }, [dashboard]],
  [
    'a splice plan in a legacy workbook',
    LEGACY_SHEET_NAMES,
    { code: 'X', objectKey: 'muffe-plan:1' },
    [splices],
  ],
  [
    'the first sheet for a splice plan, which has none',
    UNIVERSAL_SHEET_NAMES,
    { code: 'X', objectKey: 'pop-1' },
    ['ProjectInfo'],
  ],
  ['an unallocated tube', UNIVERSAL_SHEET_NAMES, { code: 'UNALLOCATED_TUBE' }, ['SpliceMap']],
  [
    'an unallocated tube at the POP',
    UNIVERSAL_SHEET_NAMES,
    { code: 'UNALLOCATED_TUBE', details: { scope: 'POP' } },
    ['EVSSpliceMap'],
  ],
  [
    'an unallocated tube of a POP',
    UNIVERSAL_SHEET_NAMES,
    { code: 'UNALLOCATED_TUBE', objectKey: 'pop:1' },
    ['EVSSpliceMap'],
  ],
  [
    'an unallocated tube in a legacy workbook',
    LEGACY_SHEET_NAMES,
    { code: 'UNALLOCATED_TUBE', details: { scope: 'POP' } },
    [splices],
  ],
  [
    'the row from the source, and the column from the details',
    UNIVERSAL_SHEET_NAMES,
    { code: 'X', lineage: lineage('EVS', 4), details: { sheet: 'KVz', fields: [{ column: 'C', value: 3 }] } },
    ['EVS', 4, 'C'],
  ],
  [
    'the row from the details rather than from the source',
    UNIVERSAL_SHEET_NAMES,
    { code: 'X', lineage: lineage('EVS', 4), details: { row: 7 } },
    ['EVS', 7],
  ],
  [
    'the next possible sheet if one cannot be corrected',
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
    'the first sheet if the details are malformed',
    UNIVERSAL_SHEET_NAMES,
    { code: 'X', details: { row: 'x', fields: 3 } },
    ['ProjectInfo'],
  ],
])('finds the place of an issue: %s', (_, sheets, issue, [sheet, row, column]) => {
  // Parts that a case leaves out are undefined here, so ['KVz'] also demands that no row and no
  // column were found.
  expect(locateIssueSource(issue, sheets)).toEqual({ sheet, row, column });
});

// Each source of the text is used only if those before it are missing. From 'muffe:M:12' the part
// after the last colon is taken, hence 12 and not M:12.
it.each([
  [
    'the id of the cable in the source',
    { objectKey: 'cable:K-1', details: { cableSourceId: 'K-7', cableDesignation: 'VK 1' } },
    'K-7',
  ],
  [
    'the name of the cable if its id is unknown',
    { objectKey: 'cable:K-1', details: { cableDesignation: 'VK 1' } },
    'VK 1',
  ],
  ['the id of the object if no cable is named', { objectKey: 'muffe:M:12' }, '12'],
  ['an empty text if the key contains no object', { objectKey: 'pop-1' }, ''],
])('searches for the rows of an issue by %s', (_, issue, expected) => {
  expect(searchForIssue(issue)).toBe(expected);
});

// EVS stays ahead of PoP, as in the given names. A filled list is expected even if no name is
// usable, which matters because `locateIssueSource` falls back to the first sheet.
it.each([
  [
    'in the order of the workbook, without those that cannot be corrected',
    ['EVS', 'Notizen', 'PoP'],
    ['EVS', 'PoP'],
  ],
  ['of a legacy workbook if none is known', ['Notizen'], LEGACY_SHEET_NAMES],
  ['of a legacy workbook if the import names none', undefined, LEGACY_SHEET_NAMES],
])('offers the sheets %s', (_, sheetNames, expected) => {
  expect(listSheets({ sheetNames })).toEqual(expected);
});
