import { expect, test } from 'vitest';
import { type AnyColumn, type Sheets, sheetColumns, sheetNames } from '../records/sheets.ts';
import { buildModel } from './buildModel.ts';
import { type Concept, changeCell, toWorkbook } from './samples/Concept.ts';
import { soundConcept } from './samples/soundConcept.ts';

const read = (concept: Concept, sheets?: Partial<Sheets>) => {
  const source = toWorkbook(concept);
  return buildModel({ ...source, sheets: { ...source.sheets, ...sheets } }, [], 'de');
};

/** What the sound concept is told anyway. */
const usual = new Set(read(soundConcept).issues.map(({ code }) => code));

function findingsOf({ issues }: ReturnType<typeof read>): string[] {
  return issues
    .filter(({ code }) => !usual.has(code))
    .map(({ severity, code, details = {} }) =>
      [severity, code, `${details.sheet}!${details.rows ?? details.row}`, details.column].join(' '),
    );
}

test.each(sheetNames)('an error in any cell of %s is one finding, and nothing is built from it', (sheet) => {
  const columns: readonly AnyColumn[] = sheetColumns[sheet];
  for (const row of soundConcept[sheet].keys()) {
    for (const column of columns) {
      const model = read(changeCell(soundConcept, sheet, row + 2, column, '#N/A'));
      const severity = column === 'Note' || column === 'Description' ? 'WARNING' : 'ERROR';
      expect(findingsOf(model)).toEqual([`${severity} ERROR_VALUE ${sheet}!${row + 2} ${column}`]);
      expect(JSON.stringify({ ...model, issues: [] })).not.toContain('#N/A');
    }
  }
});

test.each([
  ['#NV', true],
  ['#BEZUG!', true],
  ['#name?', true],
  ['#ССЫЛКА!', true],
  ['#Н/Д', true],
  ['#DIV/0!', true],
  ['Err:502', true],
  ['########', true],
  ['#1', false],
  ['NV', false],
  ['Haus #12', false],
])('"%s" for an address: %s', (text, isError) => {
  const findings = findingsOf(read(changeCell(soundConcept, 'KVz', 2, 'Address', text)));
  expect(findings).toEqual(isError ? ['ERROR ERROR_VALUE KVz!2 Address'] : []);
});

test('lookups filled in below the last record are told together, and make no records', () => {
  const row = ['#N/A', '#N/A', '#N/A'];
  const model = read({ ...soundConcept, KVz: [...soundConcept.KVz, row, row] });
  expect(findingsOf(model)).toEqual(['ERROR ERROR_ROWS KVz!5,6 KvzId']);
  expect(model.kvzs).toHaveLength(3);
});

test('formulas without a result are named, and missing where something is needed', () => {
  const { Cables } = toWorkbook(soundConcept).sheets;
  const model = read(soundConcept, {
    Cables: Cables.map(({ row, cells }) => ({
      row,
      cells: { ...cells, J: '', ...(row === 3 && { B: '' }) },
    })),
  });
  expect(findingsOf(model)).toEqual([
    'WARNING FORMULAS_WITHOUT_RESULT Cables!2,3,4,5,6,7 DesignLengthMeters',
    'WARNING FORMULAS_WITHOUT_RESULT Cables!3 Designation',
    'ERROR VALUE_MISSING Cables!3 Designation',
  ]);
});
