/*
 * Checks which contents or which refusal readWorkbook gives for workbooks from the template
 * writer, from sample files and from XML in the tests. For the last, writeLines turns a grid of
 * texts into rows, and makeWorkbook packs these into an archive. It puts them into one sheetData
 * element, so tests with merged cells close this element in their text and open it again. Expected
 * cells go by the letters of the template's columns, wherever a column is in the workbook.
 */
import { readFileSync } from 'node:fs';
import { strFromU8, strToU8, unzipSync, zipSync } from 'fflate';
import { describe, expect, test } from 'vitest';
import writeExcelFile from 'write-excel-file/node';
import { eachSheet, sheetColumns, sheetNames } from '../records/sheets.ts';
import { readWorkbook } from './readWorkbook.ts';
import { toSheets } from './samples/Concept.ts';
import { faultyConcept } from './samples/faultyConcept.ts';
import { soundConcept } from './samples/soundConcept.ts';
import { writeTemplate, writeWorkbook } from './writeWorkbook.ts';

test('reads a filled-in template exactly as it was written', async () => {
  const contents = await readWorkbook(await writeWorkbook(soundConcept, 'de'));
  expect(contents).toEqual({
    sheets: toSheets(soundConcept),
    sheetNames,
    unreadSheets: [],
    formulaCells: 0,
    missingSheets: [],
    missingColumns: [],
    unknownColumns: [],
    repeatedColumns: [],
    struckRows: [],
    comments: [],
  });
  const empty = await readWorkbook(await writeTemplate('ru'));
  expect(empty.sheets).toEqual(eachSheet(() => []));
});

test('keeps the hints and choices of the template within the length that Excel allows', async () => {
  for (const language of ['de', 'ru'] as const) {
    const files = unzipSync(await writeTemplate(language));
    const xml = Object.entries(files).map(([name, content]) =>
      name.includes('/sheet') ? strFromU8(content) : '',
    );
    // A hint is in the first group and a choice in the second. Lengths are those of the escaped
    // XML, where "&amp;" counts as five characters.
    const hints = [...xml.join('').matchAll(/ prompt="([^"]*)"|<formula1>([^<]*)</g)].map(
      ([, a, b]) => a ?? b ?? '',
    );
    // Without this minimum, a pattern that matches nothing would let the next check pass.
    expect(hints.length).toBeGreaterThan(70);
    expect(hints.filter(({ length }) => length > 255)).toEqual([]);
  }
});

test('reads the sample workbooks as the current sample concepts', async () => {
  const sound = await readWorkbook(readFileSync('samples/Faserkonzept-Lindenhof.xlsx'));
  expect(sound.sheets).toEqual(toSheets(soundConcept));
  const faulty = await readWorkbook(readFileSync('samples/Faserkonzept-Ulmenhof-Fehler.xlsx'));
  expect(faulty.sheets).toEqual(toSheets(faultyConcept));
});

test('reads cells as the user sees them, and formulas by their results', async () => {
  // In row 4, styles 1 to 3 turn 46357 into a date, 0.125 into 12.5% and 201 into "KVz 0201". In
  // row 6, B6 stores an empty text and is left out, while D6 and E6 have no result and stay as
  // empty texts. Rows without a number follow the one before, so the next are 7 to 10. Row 8 has
  // nothing but a formula without a result and isn't a record.
  const lines = `
    <row r="4"><c r="A4"><v>201</v></c><c r="B4"><v>0.30000000000000004</v></c><c r="C4" s="1"><v>46357</v></c>
      <c r="D4" s="2"><v>0.125</v></c><c r="E4" s="3"><v>201</v></c><c r="F4" t="b"><v>1</v></c>
      <c r="G4" t="s"><v>0</v></c><c r="H4" t="inlineStr"><is><t> Gr.\n1 </t></is></c><c r="I4" s="1"/>
      <c r="K4" t="str"><v xml:space="preserve"> b_x000A_c &amp; d</v></c></row>
    <row r="6"><c r="A6" t="str"><f>A4&amp;"a"</f><v>201a</v></c><c r="B6" t="str"><f>IF(A4=1,2,"")</f><v></v></c>
      <c r="C6" t="e"><f>1/0</f><v>#DIV/0!</v></c><c r="D6"><f>A4</f><v></v></c><c r="E6" t="str"><f>NOW()</f></c></row>
    <row><c t="str"><v>KVz-7</v></c><c/><c t="str"><v>Lindenweg 7</v></c></row>
    <row><c/><c><f>A8</f><v></v></c></row>
    <row><c t="str"><v>KVz-9</v></c><c/><c t="str"><v>Altweg 1</v></c></row>
    <row><c t="str"><v>KVz-10</v></c></row>
    </sheetData><mergeCells><mergeCell ref="C9:C1000"/><mergeCell ref="D4:F4"/></mergeCells><sheetData>`;
  const texts = '<si><r><t>KVz </t></r><r><t>2</t></r><rPh sb="0" eb="1"><t>ni</t></rPh></si>';
  const { sheets, formulaCells } = await readWorkbook(
    makeWorkbook({ KVz: writeLines([kvzHeaders]) + lines }, texts),
  );
  const shown = {
    A: '201',
    B: '0.3',
    C: '01.12.2026',
    D: '12.5%',
    E: 'KVz 0201',
    F: 'TRUE',
    G: 'KVz 2',
    H: 'Gr. 1',
  };
  // The line break in H4 becomes a space, but the one in K4, written as _x000A_, stays because it
  // is in a note. The merge C9:C1000 fills row 10 without creating rows 11 to 1000.
  expect(sheets.KVz).toEqual([
    { row: 4, cells: { ...shown, K: 'b\nc & d' } },
    // Empty texts stand for formulas without a stored result.
    { row: 6, cells: { A: '201a', C: '#DIV/0!', D: '', E: '' } },
    { row: 7, cells: { A: 'KVz-7', C: 'Lindenweg 7' } },
    // Rows 9 and 10 share a merged cell.
    { row: 9, cells: { A: 'KVz-9', C: 'Altweg 1' } },
    { row: 10, cells: { A: 'KVz-10', C: 'Altweg 1' } },
  ]);
  // Five formulas are in row 6. The one in row 8 counts although its row isn't a record.
  expect(formulaCells).toBe(6);
});

test('finds sheets and columns by their names, and reports missing ones', async () => {
  const headers = ['Address', 'Prüfer', ' kvz id', 'NUMBER', 'Address', 'City', 'City'];
  // The title of " KVZ" contains one known header, but a header row needs two, so the search goes
  // on to row 3. Row 6 repeats the headers and is skipped. "Notizen" has known headers but the
  // wrong name, and "Cables" has the right name but no header row, so it counts as missing.
  const contents = await readWorkbook(
    makeWorkbook({
      Notizen: writeLines([['KvzId', 'Number']]),
      ' KVZ': writeLines([
        ['Liste der KVz', '', 'Number'],
        [],
        headers,
        ['Lindenweg 1', 'Mü', 'KVz-1', '201', 'Altweg 1', 'Musterstadt', '', 'nur bar'],
        [],
        headers,
        ['Lindenweg 2', '', 'KVz-2', '202', 'Lindenweg 2'],
      ]),
      'KVz (2)': writeLines([kvzHeaders, ['KVz-9']]),
      Cables: writeLines([['Alle Kabel'], ['K-1', 'HK 1']]),
    }),
  );
  expect(contents.sheets).toEqual({
    ...eachSheet(() => []),
    KVz: [
      { row: 4, cells: { A: 'KVz-1', B: '201', C: 'Lindenweg 1', D: 'Musterstadt' } },
      { row: 7, cells: { A: 'KVz-2', B: '202', C: 'Lindenweg 2' } },
    ],
  });
  expect(contents.sheetNames).toEqual(['Notizen', 'KVz', 'KVz (2)', 'Cables']);
  expect(contents.missingSheets).toEqual(sheetNames.filter((name) => name !== 'KVz'));
  expect(contents.missingColumns.map(({ column }) => column)).toEqual(kvzHeaders.slice(4));
  expect(contents.unknownColumns).toEqual([
    { sheet: 'KVz', header: 'Prüfer' },
    // This column has no header.
    { sheet: 'KVz', header: 'H' },
  ]);
  // In row 4, "Altweg 1" differs from the first address, while row 7 has the same address twice.
  // The second City is empty, which isn't a difference.
  expect(contents.repeatedColumns).toEqual([{ sheet: 'KVz', column: 'Address', rows: [4] }]);
});

test('lists filled sheets that aren’t read, each with the sheet of the template that it looks like', async () => {
  const records = writeLines([kvzHeaders, ['KVz-9']]);
  // "Deckblatt" has three headers of KVz but not its first column, KvzId, so it gets no model. The
  // quotation mark after "Alte Kabel" ends the name attribute in the XML, so that the rest becomes
  // a state that hides the sheet.
  const { sheets, unreadSheets } = await readWorkbook(
    makeWorkbook({
      Deckblatt: writeLines([
        ['Lindenhof'],
        ['Number', 'Address', 'City'],
        ['1', 'Lindenweg 1', 'Musterstadt'],
      ]),
      KVz: writeLines([kvzHeaders, ['KVz-1']]),
      'kvz ': records,
      'KVz BA2': writeLines([['Zweiter Bauabschnitt'], [], kvzHeaders, ...Array(9000).fill(['KVz-9'])]),
      'KVz (2)': writeLines([kvzHeaders]),
      'Alte Kabel" state="hidden': writeLines([['CableId', 'Designation', 'Note'], ['K-1']]),
      Leer: '',
      Beschädigt: '<c r="A0"><v>1</v></c>',
      Messwerte: ' '.repeat(17_000_000),
    }),
  );
  expect(sheets.KVz).toEqual([{ row: 2, cells: { A: 'KVz-1' } }]);
  expect(unreadSheets).toEqual([
    { name: 'Deckblatt', isHidden: false, model: null },
    { name: 'kvz', isHidden: false, model: 'KVz' },
    { name: 'KVz BA2', isHidden: false, model: 'KVz' },
    { name: 'Alte Kabel', isHidden: true, model: 'Cables' },
    // This sheet is too large to be examined.
    { name: 'Messwerte', isHidden: false, model: null },
  ]);
});

test('treats texts that look the same as equal', async () => {
  // The city is a zero-width space, so nothing of it remains. In Connections, ids that differ from
  // a record's id in case or in the kind of hyphen take over its spelling: "k-1" becomes "K-1".
  const { sheets } = await readWorkbook(
    makeWorkbook({
      KVz: writeLines([
        ['KvzId', 'Number', 'Address', 'City', 'Note'],
        ['KVz-1', 'KVz\u00a0301', 'Gru\u0308nweg  7', '\u200b', 'Schlüssel\u00a0links\n2.\u00a0OG'],
      ]),
      Cables: writeLines([
        ['CableId', 'Designation'],
        ['K-1', 'VK 1'],
      ]),
      Connections: writeLines([
        ['CableId', 'FromType', 'FromId', 'ToType', 'ToId'],
        ['k-1', 'KVz', 'К-1', 'kvz', 'kvz\u20111'],
      ]),
    }),
  );
  expect(sheets.KVz[0]?.cells).toEqual({
    A: 'KVz-1',
    B: 'KVz 301',
    C: 'Grünweg 7',
    K: 'Schlüssel links\n2. OG',
  });
  // The Russian "К-1" looks like the id of a cable, but refers to a cabinet here.
  expect(sheets.Connections[0]?.cells).toMatchObject({ A: 'K-1', C: 'К-1', E: 'KVz-1' });
});

test('marks an amount in a merged cell as shared by several rows', async () => {
  const lines = writeLines([
    ['CableId', 'Designation', 'RezizCount', 'DesignLengthMeters'],
    ['K-1', 'VK 1', '24', '413'],
    ['K-2', 'VK 2'],
    ['K-3', 'VK 3', '12', '95'],
  ]);
  const merges = '<mergeCell ref="C2:C3"/><mergeCell ref="D2:D3"/><mergeCell ref="A4:B4"/>';
  const exact = '<row r="5"><c r="A5" t="str"><v>K-4</v></c><c r="D5"><v>101.125</v></c></row>';
  const { sheets } = await readWorkbook(
    makeWorkbook({ Cables: `${lines}${exact}</sheetData><mergeCells>${merges}</mergeCells><sheetData>` }),
  );
  // RezizCount isn't among the amounts that add up, so both rows simply get 24. The length may be
  // the total of both cables and keeps its range, which names the workbook's column D although the
  // template has it at J. The number 101.125 gets a fourth decimal, because "101,125" could also
  // mean thousands.
  expect(sheets.Cables.map(({ cells }) => [cells.C, cells.J])).toEqual([
    ['24', '413 (D2:D3)'],
    ['24', '413 (D2:D3)'],
    ['12', '95'],
    [undefined, '101,1250'],
  ]);
});

test('reads dashes and question marks as empty, except in notes and where an empty cell has a meaning', async () => {
  const { sheets } = await readWorkbook(
    makeWorkbook({
      KVz: writeLines([
        ['KvzId', 'Number', 'Address', 'City', 'HaCount', 'Note'],
        ['KVz-1', '-1-', '–', '?', '—', '-'],
        ['--', '', '- -', '\u2212', '??', ''],
        ['KVz–2', 'KVz 2?', 'Am Hof – 3', '', '-2', '?'],
      ]),
      EVSSpliceMap: writeLines([
        ['EvsId', 'PositionCode', 'ReserveStatus', 'ReviewStatus'],
        ['E-1', '?', '?', '?'],
        ['E-1', '-', '-', '-'],
      ]),
    }),
  );
  // The second record has nothing but dashes and question marks and disappears. Next to other
  // characters they stay, as in "-1-" and "KVz 2?", and so does a lone one in a note.
  expect(sheets.KVz.map(({ cells }) => cells)).toEqual([
    { A: 'KVz-1', B: '-1-', K: '-' },
    { A: 'KVz–2', B: 'KVz 2?', C: 'Am Hof – 3', I: '-2', K: '?' },
  ]);
  expect(sheets.EVSSpliceMap.map(({ cells }) => cells)).toEqual([{ A: 'E-1', H: '?', J: '?' }, { A: 'E-1' }]);
});

test('reports struck-through rows and comments', async () => {
  const line = (row: number, ...cells: readonly (readonly [text: string, isStruck: boolean])[]) => {
    const texts = cells.map(([text, isStruck]) => `<c t="str" s="${isStruck ? 4 : 0}"><v>${text}</v></c>`);
    return `<row r="${row}">${texts.join('')}</row>`;
  };
  // One of three cells is struck through in row 2 and two of three in row 3, so the latter alone
  // is reported.
  const lines = [
    line(2, ['KVz-1', false], ['KVz 201', true], ['Lindenweg 1', false]),
    line(3, ['KVz-2', true], ['KVz 202', true], ['entfällt', false]),
  ];
  const comments = '<comment ref="A2"><text><t>Schlüssel?</t></text></comment><comment ref="B3"/>';
  const contents = await readWorkbook(
    makeWorkbook({ KVz: writeLines([kvzHeaders]) + lines.join(''), Notizen: lines.join('') }, '', comments),
  );
  expect(contents.struckRows).toEqual([{ sheet: 'KVz', rows: [3] }]);
  expect(contents.comments).toEqual([{ sheet: 'KVz', count: 2 }]);
});

test('reads headers that take two rows', async () => {
  const lines = writeLines([
    ['MuffeId', 'SchachtId', 'Bauart', ''],
    ['', '', 'Designation', 'MuffeType'],
    ['M-1', 'S-1', 'Muffe 1', 'Haube'],
  ]);
  // Row 1 has MuffeId and SchachtId, which would be enough for a header row. The first two merges
  // bring them into row 2 as well, which then has four headers and wins, so the records start at
  // row 3.
  const merges = '<mergeCell ref="A1:A2"/><mergeCell ref="B1:B2"/><mergeCell ref="C1:D1"/>';
  const { sheets } = await readWorkbook(
    makeWorkbook({ Muffe: `${lines}</sheetData><mergeCells>${merges}</mergeCells><sheetData>` }),
  );
  expect(sheets.Muffe).toEqual([{ row: 3, cells: { A: 'M-1', B: 'S-1', C: 'Muffe 1', D: 'Haube' } }]);
});

describe('refuses with a specific error code:', () => {
  const kvzs = (lines: string) => makeWorkbook({ KVz: writeLines([kvzHeaders]) + lines });
  const cases: Record<string, { readonly code: string; readonly make: () => Buffer | Promise<Buffer> }> = {
    'a file that isn’t an archive': {
      code: 'INVALID_EXCEL_FORMAT',
      make: () => Buffer.from('Lindenhof;Musterstadt'),
    },
    'a workbook with a password': {
      code: 'EXCEL_ENCRYPTED',
      // An encrypted workbook isn't a ZIP archive but a compound file, whose directory contains
      // these two names in UTF-16.
      make: () => Buffer.from('EncryptionInfo EncryptedPackage', 'utf16le'),
    },
    'an archive without a workbook': {
      code: 'INVALID_EXCEL_FORMAT',
      make: () => Buffer.from(zipSync({ 'word/document.xml': strToU8('<document/>') })),
    },
    'a workbook without a sheet of the template': {
      code: 'EXCEL_NOT_FASERKONZEPT',
      make: () =>
        writeExcelFile([
          { sheet: 'Сводка (Dashboard)', data: [['PoP']] },
          { sheet: 'Реестр KVZ', data: [['KVz']] },
        ]).toBuffer(),
    },
    'a workbook with macros': {
      code: 'MACROS_FORBIDDEN',
      make: async () => {
        const files = unzipSync(await writeTemplate('de'));
        return Buffer.from(zipSync({ ...files, 'xl/vbaProject.bin': strToU8('Sub') }));
      },
    },
    'a row number that no workbook can have': {
      code: 'INVALID_EXCEL_FORMAT',
      make: () => kvzs('<row r="4000000000"><c r="A4000000000"><v>1</v></c></row>'),
    },
    'cells that are never closed': {
      code: 'INVALID_EXCEL_FORMAT',
      // Searching the rest of the sheet for the end of each of these 100,000 cells could exceed
      // the time limit, which gives ZIP_BOMB_DETECTED. The code expected here requires an earlier
      // refusal.
      make: () => kvzs('<c r="A2"><f>'.repeat(100_000)),
    },
    'a sheet that unpacks to more than 100 MB': {
      code: 'ZIP_BOMB_DETECTED',
      make: () => kvzs(' '.repeat(105_000_000)),
    },
    'a long text that a thousand cells share': {
      code: 'IMPORT_PROJECT_LIMIT',
      // The text is stored once, but 1,000 cells with 32,000 characters come to 32 million, so the
      // size of the file says little.
      make: () => {
        const lines = `<row r="2">${'<c t="s"><v>0</v></c>'.repeat(1000)}</row>`;
        return makeWorkbook(
          { KVz: writeLines([kvzHeaders]) + lines },
          `<si><t>${'x'.repeat(32_000)}</t></si>`,
        );
      },
    },
    'more rows than any network needs': {
      code: 'IMPORT_PROJECT_LIMIT',
      make: () => kvzs('<row><c><v>1</v></c></row>'.repeat(50_000)),
    },
    'an archive that states a wrong file size': {
      code: 'INVALID_EXCEL_FORMAT',
      make: () => {
        const bytes = kvzs(' '.repeat(1_000_000));
        const sheet = bytes.lastIndexOf('PK\u0001\u0002', bytes.lastIndexOf('sheet1.xml'), 'latin1');
        // An entry's header in the central directory has the unpacked size at byte 24. It now
        // states 1,000 bytes for a sheet of more than a million.
        bytes.writeUInt32LE(1000, sheet + 24);
        return bytes;
      },
    },
  };
  test.each(Object.entries(cases))('%s', async (_, { code, make }) => {
    await expect(readWorkbook(await make())).rejects.toMatchObject({ status: 422, code });
  });
});

/**
 * Tests further up can use this because their callbacks run after the module has been evaluated.
 */
const kvzHeaders = [...sheetColumns.KVz];

/**
 * Texts go into the XML unescaped, so "&" has to be written as an entity. Cells have no references
 * and are placed by their order, so an empty text is needed to skip a column.
 */
function writeLines(lines: readonly (readonly string[])[]): string {
  const cells = lines.map((line) => line.map((text) => `<c t="str"><v>${text}</v></c>`).join(''));
  return cells.map((line, at) => `<row r="${at + 1}">${line}</row>`).join('');
}

/**
 * Builds a workbook from the XML of its rows, and from shared texts and comments that apply to all sheets. Its
 * styles are a date, a percentage, a number after "KVz" and a struck-through text.
 */
function makeWorkbook(sheets: Readonly<Record<string, string>>, texts = '', comments = ''): Buffer {
  const office = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships';
  const main = `xmlns="http://schemas.openxmlformats.org/spreadsheetml/2006/main" xmlns:r="${office}"`;
  // Ids are numbered by order, and the workbook refers to its sheets as r0, r1 and so on. The
  // sheets therefore have to come before the styles and texts.
  const relate = (parts: Readonly<Record<string, string>>) => {
    const list = Object.entries(parts).map(
      ([path, type], at) => `<Relationship Id="r${at}" Type="${office}/${type}" Target="${path}"/>`,
    );
    const space = 'http://schemas.openxmlformats.org/package/2006/relationships';
    return `<Relationships xmlns="${space}">${list.join('')}</Relationships>`;
  };
  const names = Object.keys(sheets);
  const paths = names.map((_, at) => `worksheets/sheet${at}.xml`);
  // Cells choose a style by its position in cellXfs: 1 to 3 are the number formats 14, 10 and 170,
  // and 4 uses the second font. The first font has a strike that val="0" switches off. The shared
  // texts are stored as "xl\Texts.xml" but referred to as "/xl/texts.xml", so finding them means
  // ignoring case and the kind of slash.
  const files: Record<string, string> = {
    '_rels/.rels': relate({ 'xl/workbook.xml': 'officeDocument' }),
    'xl/_rels/workbook.xml.rels': relate({
      ...Object.fromEntries(paths.map((path) => [path, 'worksheet'])),
      'styles.xml': 'styles',
      '/xl/texts.xml': 'sharedStrings',
    }),
    'xl/workbook.xml': `<workbook ${main}><sheets>${names
      .map((name, at) => `<sheet name="${name}" r:id="r${at}"/>`)
      .join('')}</sheets></workbook>`,
    'xl\\Texts.xml': `<sst ${main}>${texts}</sst>`,
    'xl/styles.xml': `<styleSheet ${main}><numFmts><numFmt numFmtId="170" formatCode="&quot;KVz &quot;0000"/></numFmts>
      <fonts><font><strike val="0"/></font><font><strike/></font></fonts><cellXfs><xf numFmtId="0" fontId="0"/>
      <xf numFmtId="14"/><xf numFmtId="10"/><xf numFmtId="170"/><xf fontId="1"/></cellXfs></styleSheet>`,
    'xl/comments.xml': `<comments ${main}><commentList>${comments}</commentList></comments>`,
    ...Object.fromEntries(
      names.map((_, at) => [
        `xl/worksheets/_rels/sheet${at}.xml.rels`,
        relate({ '../comments.xml': 'comments' }),
      ]),
    ),
    ...Object.fromEntries(
      paths.map((path, at) => [
        `xl/${path}`,
        `<worksheet ${main}><sheetData>${sheets[names[at] ?? '']}</sheetData></worksheet>`,
      ]),
    ),
  };
  const contents = Object.entries(files).map(([path, xml]) => [path, strToU8(xml)]);
  // Level 1 is the fastest compression, which matters for sheets of 100 million characters.
  return Buffer.from(zipSync(Object.fromEntries(contents), { level: 1 }));
}
