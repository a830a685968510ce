import { describe, expect, test } from 'vitest';
import { type AnyColumn, eachSheet, type Sheets, sheetColumns, sheetNames } from '../records/sheets.ts';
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

test.each([
  ['"', true],
  ['dito', true],
  ['Dto.', true],
  ['s. o.', true],
  ['wie oben', true],
  ['–〃–', true],
  ['-//-', true],
  ['см. выше', true],
  ['Ditostraße 1', false],
  ['Oben', false],
  ['do', false],
])('"%s" for a town stands for another one: %s', (text, isDitto) => {
  const findings = findingsOf(read(changeCell(soundConcept, 'KVz', 3, 'City', text)));
  expect(findings).toEqual(isDitto ? ['ERROR DITTO_MARK KVz!3 City'] : []);
});

test('marks for one text are asked about together, and taken for nothing', () => {
  const KVz = soundConcept.KVz.map((line, at) =>
    Object.assign([...line], { 2: at === 0 ? 'Lindenweg 8' : '"' }),
  );
  const model = read({ ...soundConcept, KVz });
  expect(findingsOf(model)).toEqual(['ERROR DITTO_MARK KVz!3,4 Address']);
  expect(model.issues.find(({ code }) => code === 'DITTO_MARK')?.message).toContain('„Lindenweg 8“');
  expect(model.kvzs.map(({ address }) => address)).toEqual([
    'Lindenweg 8, Musterstadt',
    '—, Musterstadt',
    '—, Musterstadt',
  ]);
});

describe('where a spreadsheet has made dates', () => {
  /** The sound concept with "3-1" for "KVz-1" and so on. */
  const rename = (text: string, isDated: (sheet: string) => boolean): Concept =>
    eachSheet((sheet) =>
      soundConcept[sheet].map((line) =>
        line.map((cell) => {
          const [, number] = new RegExp(`^${text}(\\d)$`).exec(String(cell)) ?? [];
          if (number === undefined) return cell;
          return isDated(sheet) ? `0${number}.03.2026` : `${number}-3`;
        }),
      ),
    );

  test.each(['KVz-', 'K-', 'M-', 'S-', 'P-', 'E-'])('ids such as "%s1" pass that match everywhere', (id) => {
    const model = read(rename(id, () => true));
    expect(findingsOf(model)).toEqual([]);
    expect(model.cables.map(({ lineIdentifier }) => lineIdentifier).join()).not.toContain('2026');
  });

  test('ids that match nothing any more are asked about once', () => {
    const model = read(rename('KVz-', (sheet) => sheet === 'KVz'));
    expect(findingsOf(model)).toEqual(['ERROR DATE_FOR_NAME KVz!2,3,4 KvzId']);
  });

  test('names are asked about once', () => {
    expect(findingsOf(read(rename('KVz 20', () => true)))).toEqual(['ERROR DATE_FOR_NAME KVz!2,3,4 Number']);
  });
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
