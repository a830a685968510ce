/*
 * Builds real workbooks, unzips them and checks the raw XML of the sixth sheet, both for the order
 * of its parts and for how lengths are stored.
 */
import { strFromU8, unzipSync } from 'fflate';
import { expect, test } from 'vitest';
import { changeCell } from './samples/Concept.ts';
import { soundConcept } from './samples/soundConcept.ts';
import { writeTemplate, writeWorkbook } from './writeWorkbook.ts';

const sheetOf = (workbook: Buffer, number: number) =>
  strFromU8(unzipSync(workbook)[`xl/worksheets/sheet${number}.xml`] ?? new Uint8Array());

test('writes the parts of a sheet in the order that Excel requires', async () => {
  const xml = sheetOf(await writeTemplate('de'), 6);
  const parts = ['sheetPr', 'sheetViews', 'cols', 'sheetData', 'dataValidations', 'pageMargins', 'pageSetup'];
  // A missing part has the place -1, which the filter below drops, so the test also fails if a
  // part is absent.
  const places = [...parts, 'headerFooter', 'ignoredErrors'].map((part) => xml.indexOf(`<${part}`));
  expect(places).toEqual(places.filter((place) => place > 0).sort((a, b) => a - b));
});

test('writes numbers as numbers, but keeps ambiguous ones as text', async () => {
  // "310,1250" is clear because four decimals rule out a thousands separator, whereas "1,420"
  // could mean 1420 or 1.42.
  const lengths = { 2: '310,1250', 3: '95.5', 4: '1,420', 5: '1 420' };
  const concept = Object.entries(lengths).reduce(
    (changed, [row, length]) => changeCell(changed, 'Cables', Number(row), 'DesignLengthMeters', length),
    soundConcept,
  );
  const xml = sheetOf(await writeWorkbook(concept, 'de'), 6);
  // `t="s"` marks a shared string, whose `<v>` holds an index instead of the text, so only the
  // type is compared.
  const cells = [...xml.matchAll(/<c r="J([2-5])"[^>]*?( t="s")?><v>([^<]*)/g)];
  expect(cells.map(([, row, isText, value]) => [row, isText ? 'text' : value])).toEqual([
    ['2', '310.125'],
    ['3', '95.5'],
    ['4', 'text'],
    ['5', 'text'],
  ]);
});
