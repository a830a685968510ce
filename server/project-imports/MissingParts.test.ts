/*
 * Checks what `buildModel` reports when a workbook lacks sheets or columns, or has some that
 * aren't read. The tests alter a sound concept, pass the layout of the workbook along with it, and
 * compare the issues as short texts. Most comparisons leave out what the unaltered concept reports
 * anyway.
 */
import { expect, test } from 'vitest';
import type { WorkbookContents } from '../records/projectImports.ts';
import type { AnyColumn, SheetName } from '../records/sheets.ts';
import { buildModel } from './buildModel.ts';
import { type Concept, changeCell, toWorkbook } from './samples/Concept.ts';
import { soundConcept } from './samples/soundConcept.ts';

/**
 * Shortens each issue to code, sheet, rows and column, such as "COLUMN_MISSING KVz 2,3,4 Number".
 * Details that an issue lacks are dropped. The layout overrides what `toWorkbook` returns.
 */
function findingsOf(concept: Concept, layout: Partial<WorkbookContents> = {}): string[] {
  const { issues } = buildModel({ ...toWorkbook(concept), ...layout }, [], 'de');
  return issues.map(({ code, details = {} }) =>
    [code, details.sheet, details.rows ?? details.row, details.column].filter(Boolean).join(' '),
  );
}

const usual = findingsOf(soundConcept);
/**
 * Compares whole texts, so a finding stays visible if it has the usual code but other rows.
 */
const newFindings = (...read: Parameters<typeof findingsOf>) =>
  findingsOf(...read).filter((finding) => !usual.includes(finding));

test('reports a missing sheet once if other sheets need it, until it has rows', () => {
  // PoP is always listed as missing too, and must not lead to a finding.
  const without = (sheet: SheetName) =>
    newFindings({ ...soundConcept, [sheet]: [] }, { missingSheets: [sheet, 'PoP'] });
  expect(without('ProjectInfo')).toEqual(['SHEET_MISSING ProjectInfo']);
  expect(without('KVz')).toEqual(['SHEET_MISSING KVz']);
  expect(without('Connections')).toContain('SHEET_MISSING Connections');
  const { ProjectInfo, PoP } = soundConcept;
  const empty = Object.fromEntries(Object.keys(soundConcept).map((sheet) => [sheet, []]));
  // Only ProjectInfo and PoP keep their rows, so nothing refers to the other sheets. Cables is
  // reported even then, unlike KVz, Muffe and EVS.
  const alone = { ...soundConcept, ...empty, ProjectInfo, PoP };
  expect(newFindings(alone, { missingSheets: ['KVz', 'Muffe', 'EVS'] })).toEqual([]);
  expect(newFindings(alone, { missingSheets: ['KVz', 'Cables'] })).toEqual(['SHEET_MISSING Cables']);

  // With one row, KVz no longer counts as missing although the layout lists it. References to the
  // removed rows are then reported one by one.
  const [first = []] = soundConcept.KVz;
  expect(newFindings({ ...soundConcept, KVz: [first] }, { missingSheets: ['KVz'] })).toEqual([
    'REFERENCE_NOT_FOUND Connections 6 ToId',
    'REFERENCE_NOT_FOUND Connections 7 ToId',
  ]);
});

test('reports a missing column with the rows that need it, and ignores a column that no row needs', () => {
  const without = (sheet: SheetName, column: AnyColumn) => {
    // Listing a column as missing doesn't empty its cells, so each one is cleared here. Index 0
    // stands for row 2 of the sheet.
    const rows = soundConcept[sheet].keys();
    const concept = [...rows].reduce(
      (left, row) => changeCell(left, sheet, row + 2, column, ''),
      soundConcept,
    );
    return newFindings(concept, { missingColumns: [{ sheet, column }] });
  };
  expect(without('KVz', 'Number')).toEqual(['COLUMN_MISSING KVz 2,3,4 Number']);
  expect(without('SpliceMap', 'HouseDrop')).toEqual(['COLUMN_MISSING SpliceMap 14,15 HouseDrop']);
  expect(without('KVz', 'City')).toEqual([]);
});

test('reports columns that aren’t read, and warns if they may be columns of the template under another name', () => {
  const missingColumns = [{ sheet: 'Cables', column: 'CableColor' }] as const;
  const unknownColumns = [{ sheet: 'Cables', header: 'Farbe' }] as const;
  const repeatedColumns = [{ sheet: 'KVz', column: 'Address', rows: [2, 4] }] as const;
  expect(newFindings(soundConcept, { unknownColumns })).toEqual(['COLUMNS_UNREAD Cables']);
  // The same unread column now gives COLUMNS_UNKNOWN instead of COLUMNS_UNREAD, because Cables
  // also lacks a column that it might be.
  expect(newFindings(soundConcept, { missingColumns, unknownColumns, repeatedColumns })).toEqual([
    'COLUMN_REPEATED KVz 2,4 Address',
    'COLUMNS_UNKNOWN Cables',
  ]);
});

test('warns of unread sheets that look like one of the template, and lists the others', () => {
  const unreadSheets = [
    { name: 'Deckblatt', isHidden: false, model: null },
    { name: 'KVz BA2', isHidden: false, model: 'KVz' },
    { name: 'PoP alt', isHidden: true, model: 'PoP' },
    { name: 'Listen', isHidden: true, model: null },
  ] as const;
  const { issues } = buildModel({ ...toWorkbook(soundConcept), unreadSheets }, [], 'de');
  // Keeps the issues about sheets and drops the usual ones, which aren't subtracted here.
  const told = issues.filter(({ code }) => code.startsWith('SHEET'));
  // Only the first sentence of each message is compared. Sheets with a model get a warning each,
  // while those without share one entry.
  expect(told.map(({ severity, message }) => `${severity} ${message.split('. ')[0]}`)).toEqual([
    'WARNING Das Blatt KVz BA2 ist aufgebaut wie KVz, wurde aber nicht gelesen',
    'WARNING Das Blatt PoP alt (ausgeblendet) ist aufgebaut wie PoP, wurde aber nicht gelesen',
    'INFO Diese Blätter wurden nicht gelesen: Deckblatt, Listen (ausgeblendet)',
  ]);
});
