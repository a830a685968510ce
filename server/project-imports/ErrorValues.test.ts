/*
 * Tests what an import makes of cells whose value is lost: error values, ditto marks, dates in
 * place of names, and formulas without a result. Each test damages a copy of the sound concept,
 * builds a model from it and compares the new findings with the exact list expected. Issues that
 * the undamaged concept already raises are filtered out by code, so a test sees only what its
 * damage caused.
 */
import { describe, expect, test } from 'vitest';
import { type AnyColumn, eachSheet, type Sheets, sheetColumns, sheetNames } from '../records/sheets.ts';
import { buildModel } from './buildModel.ts';
import { type Concept, changeCell, toWorkbook } from './samples/Concept.ts';
import { soundConcept } from './samples/soundConcept.ts';

const read = (concept: Concept, sheets?: Partial<Sheets>) => {
  // Sheets passed in replace the generated ones as a whole, which allows cell contents that a
  // concept can't express directly.
  const source = toWorkbook(concept);
  return buildModel({ ...source, sheets: { ...source.sheets, ...sheets } }, [], 'de');
};

/** Codes of the issues that even the sound concept has. */
const usual = new Set(read(soundConcept).issues.map(({ code }) => code));

/**
 * Formats an issue as "ERROR DITTO_MARK KVz!3,4 Address". An issue that covers several rows lists
 * them all, otherwise its single row is used. A code in `usual` is dropped wherever it occurs, so
 * a repeat of it in another cell would go unnoticed.
 */
function findingsOf({ issues }: ReturnType<typeof read>): string[] {
  return issues
    .filter(({ code }) => !usual.has(code))
    .map(({ severity, code, details = {} }) =>
      [severity, code, `${details.sheet}!${details.rows ?? details.row}`, details.column].join(' '),
    );
}

test.each(sheetNames)(
  'reports an error value in any cell of %s as one issue, and builds nothing from it',
  (sheet) => {
    const columns: readonly AnyColumn[] = sheetColumns[sheet];
    for (const row of soundConcept[sheet].keys()) {
      // Records are indexed from 0 but start in sheet row 2, hence the offset of 2 here and in the
      // expected text.
      for (const column of columns) {
        const model = read(changeCell(soundConcept, sheet, row + 2, column, '#N/A'));
        const severity = column === 'Note' || column === 'Description' ? 'WARNING' : 'ERROR';
        expect(findingsOf(model)).toEqual([`${severity} ERROR_VALUE ${sheet}!${row + 2} ${column}`]);
        // Issues are left out, so that the search covers only the data that was built.
        expect(JSON.stringify({ ...model, issues: [] })).not.toContain('#N/A');
      }
    }
  },
);

// The pattern must match the whole trimmed text and ignores case: "#name?" counts, "Haus #12"
// doesn't. A run of at least three "#" counts as well, while "#1" is an ordinary value.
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
])('recognises "%s" in an address as an error value: %s', (text, isError) => {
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
])('recognises "%s" in a town as a ditto mark: %s', (text, isDitto) => {
  const findings = findingsOf(read(changeCell(soundConcept, 'KVz', 3, 'City', text)));
  expect(findings).toEqual(isDitto ? ['ERROR DITTO_MARK KVz!3 City'] : []);
});

test('reports ditto marks for the same text as one issue, and imports no value for them', () => {
  // Index 2 is the Address column. The first record gets a real address, and the two below it get
  // a ditto mark.
  const KVz = soundConcept.KVz.map((line, at) =>
    Object.assign([...line], { 2: at === 0 ? 'Lindenweg 8' : '"' }),
  );
  const model = read({ ...soundConcept, KVz });
  expect(findingsOf(model)).toEqual(['ERROR DITTO_MARK KVz!3,4 Address']);
  // The message quotes the text above the marks, but the import doesn't copy it: the addresses
  // below show a dash for the street.
  expect(model.issues.find(({ code }) => code === 'DITTO_MARK')?.message).toContain('„Lindenweg 8“');
  expect(model.kvzs.map(({ address }) => address)).toEqual([
    'Lindenweg 8, Musterstadt',
    '—, Musterstadt',
    '—, Musterstadt',
  ]);
});

describe('names that a spreadsheet has turned into dates', () => {
  /**
   * The sound concept with ids such as "KVz-1" replaced by "1-3", or by the date that a spreadsheet makes of it.
   */
  const rename = (text: string, isDated: (sheet: string) => boolean): Concept =>
    eachSheet((sheet) =>
      soundConcept[sheet].map((line) =>
        line.map((cell) => {
          // Only a cell that consists of the given text and one digit is replaced. For "KVz-", the
          // cell "KVz-2" becomes "02.03.2026" on a dated sheet and "2-3" on any other.
          const [, number] = new RegExp(`^${text}(\\d)$`).exec(String(cell)) ?? [];
          if (number === undefined) return cell;
          return isDated(sheet) ? `0${number}.03.2026` : `${number}-3`;
        }),
      ),
    );

  test.each(['KVz-', 'K-', 'M-', 'S-', 'P-', 'E-'])(
    'are accepted for ids such as "%s1" if all references match',
    (id) => {
      const model = read(rename(id, () => true));
      expect(findingsOf(model)).toEqual([]);
      expect(model.cables.map(({ lineIdentifier }) => lineIdentifier).join()).not.toContain('2026');
    },
  );

  test('are reported as one issue if they are ids without matching references', () => {
    // Only the KVz sheet shows dates. References on other sheets still read "1-3", so nothing
    // confirms that the dates are ids.
    const model = read(rename('KVz-', (sheet) => sheet === 'KVz'));
    expect(findingsOf(model)).toEqual(['ERROR DATE_FOR_NAME KVz!2,3,4 KvzId']);
  });

  test('are reported as one issue if they aren’t ids', () => {
    // Here the dates agree on all sheets, but a Number isn't an id that references could confirm.
    expect(findingsOf(read(rename('KVz 20', () => true)))).toEqual(['ERROR DATE_FOR_NAME KVz!2,3,4 Number']);
  });
});

test('reports error values below the last record as one issue, and builds no records from them', () => {
  // Rows with nothing but errors don't count as records. Row 4 therefore stays the last one, and
  // rows 5 and 6 are reported together instead of cell by cell.
  const row = ['#N/A', '#N/A', '#N/A'];
  const model = read({ ...soundConcept, KVz: [...soundConcept.KVz, row, row] });
  expect(findingsOf(model)).toEqual(['ERROR ERROR_ROWS KVz!5,6 KvzId']);
  expect(model.kvzs).toHaveLength(3);
});

test('warns of formulas without a result, and reports required values that are missing as a consequence', () => {
  const { Cables } = toWorkbook(soundConcept).sheets;
  // Column J is emptied in every row, column B only in row 3. Designation is required, so its loss
  // adds an error to the warning, whereas DesignLengthMeters causes just a warning.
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
