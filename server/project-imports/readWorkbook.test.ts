import { readFileSync } from 'node:fs';
import { strFromU8, strToU8, type Unzipped, unzipSync, zipSync } from 'fflate';
import { describe, expect, test } from 'vitest';
import writeExcelFile from 'write-excel-file/node';
import { eachSheet, sheetNames } from '../records/sheets.ts';
import { readWorkbook } from './readWorkbook.ts';
import { toSheets } from './samples/Concept.ts';
import { faultyConcept } from './samples/faultyConcept.ts';
import { soundConcept } from './samples/soundConcept.ts';
import { writeTemplate, writeWorkbook } from './writeWorkbook.ts';

test('a template that is filled in comes back as it was written', async () => {
  const contents = await readWorkbook(await writeWorkbook(soundConcept, 'de'));
  expect(contents).toEqual({
    sheets: toSheets(soundConcept),
    sheetNames,
    formulaCells: 0,
    emptyFormulas: [],
    missingSheets: [],
    missingColumns: [],
  });
  const empty = await readWorkbook(await writeTemplate('ru'));
  expect(empty.sheets).toEqual(eachSheet(() => []));
});

test('what the template tells about its cells is as short as Excel demands', async () => {
  for (const language of ['de', 'ru'] as const) {
    const files = unzipSync(await writeTemplate(language));
    const xml = Object.entries(files).map(([name, content]) =>
      name.includes('/sheet') ? strFromU8(content) : '',
    );
    const hints = [...xml.join('').matchAll(/ prompt="([^"]*)"|<formula1>([^<]*)</g)].map(
      ([, a, b]) => a ?? b ?? '',
    );
    expect(hints.length).toBeGreaterThan(70);
    expect(hints.filter(({ length }) => length > 255)).toEqual([]);
  }
});

test('the sample workbooks hold what the service reads today', async () => {
  const sound = await readWorkbook(readFileSync('samples/Faserkonzept-Lindenhof.xlsx'));
  expect(sound.sheets).toEqual(toSheets(soundConcept));
  const faulty = await readWorkbook(readFileSync('samples/Faserkonzept-Ulmenhof-Fehler.xlsx'));
  expect(faulty.sheets).toEqual(toSheets(faultyConcept));
});

test('cells are read as the user sees them, and formulas by their results', async () => {
  const rows =
    '<row r="4"><c r="A4"><v>201</v></c><c r="B4"><v>0.30000000000000004</v></c>' +
    '<c r="C4" t="str"><f>A4&amp;"a"</f><v>201a</v></c><c r="D4" t="str"><f>NOW()</f></c>' +
    '<c r="E4" t="e"><f>1/0</f><v>#DIV/0!</v></c><c r="F4" t="inlineStr"><is><t> Gr.\n1 </t></is></c>' +
    '<c r="G4" t="str"><f>IF(A4=1,2,"")</f><v></v></c>' +
    '<c r="H4" s="1"/><c r="K4" t="str"><f>A4</f><v xml:space="preserve"> b\nc</v></c></row>';
  const workbook = await change(await writeTemplate('de'), (files) => {
    edit(files, 'xl/worksheets/sheet4.xml', (xml) => xml.replace('</sheetData>', `${rows}</sheetData>`));
  });
  const { sheets, formulaCells, emptyFormulas } = await readWorkbook(workbook);
  expect(sheets.KVz).toEqual([
    { row: 4, cells: { A: '201', B: '0.3', C: '201a', E: '#DIV/0!', F: 'Gr. 1', K: 'b\nc' } },
  ]);
  expect({ formulaCells, emptyFormulas }).toEqual({
    formulaCells: 5,
    emptyFormulas: [{ sheet: 'KVz', row: 4, column: 'D' }],
  });
});

describe('refuses by name', () => {
  const cases: Record<string, { readonly code: string; readonly make: () => Promise<Buffer> }> = {
    'what is no archive': {
      code: 'INVALID_EXCEL_FORMAT',
      make: async () => Buffer.from('Lindenhof;Musterstadt'),
    },
    'an archive without a workbook': {
      code: 'INVALID_EXCEL_FORMAT',
      make: async () => Buffer.from(zipSync({ 'word/document.xml': strToU8('<document/>') })),
    },
    'the older workbook': {
      code: 'INVALID_EXCEL_FORMAT',
      make: () =>
        writeExcelFile([
          { sheet: 'Сводка (Dashboard)', data: [['PoP']] },
          { sheet: 'Реестр KVZ', data: [['KVz']] },
        ]).toBuffer(),
    },
    'a template with another header': {
      code: 'INVALID_EXCEL_FORMAT',
      make: async () =>
        change(await writeTemplate('de'), (files) => {
          edit(files, 'xl/sharedStrings.xml', (xml) => xml.replace('RezizCount', 'Fasern'));
        }),
    },
    macros: {
      code: 'MACROS_FORBIDDEN',
      make: async () =>
        change(await writeTemplate('de'), (files) => {
          files['xl/vbaProject.bin'] = strToU8('Sub');
        }),
    },
    'an archive that would unpack to gigabytes': {
      code: 'ZIP_BOMB_DETECTED',
      make: async () => {
        const bytes = Buffer.from(zipSync({ 'xl/workbook.xml': strToU8('<workbook/>') }, { level: 0 }));
        const entry = bytes.indexOf(Buffer.from('PK\u0001\u0002', 'latin1'));
        bytes.writeUInt32LE(3_000_000_000, entry + 24);
        return bytes;
      },
    },
  };
  test.each(Object.entries(cases))('%s', async (_, { code, make }) => {
    await expect(readWorkbook(await make())).rejects.toMatchObject({ status: 422, code });
  });
});

async function change(workbook: Buffer, edit: (files: Unzipped) => void): Promise<Buffer> {
  const files = unzipSync(workbook);
  edit(files);
  return Buffer.from(zipSync(files));
}

function edit(files: Unzipped, name: string, change: (xml: string) => string): void {
  const before = strFromU8(files[name] ?? new Uint8Array());
  const after = change(before);
  expect(after).not.toBe(before);
  files[name] = strToU8(after);
}
