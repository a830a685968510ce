/*
 * Tests over HTTP how the rows of an imported workbook are read, corrected, added, removed and
 * exported. One server and one signed-in office client serve the whole run, while tests that
 * change rows import their own variant of soundConcept, so that their corrections stay apart.
 * importConcept binds the helpers to such an import: correct and rows parse the answer by its
 * contract, and send leaves it raw for requests that must be refused. upload sends a workbook as a
 * new import, which closes the circle from an export back to a preview.
 */
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { ExcelRowPage, RevisionHistory } from '../../src/core/contracts/importWorkbook.ts';
import { ImportSession } from '../../src/core/contracts/projectImports.ts';
import { type Concept, changeCell } from '../project-imports/samples/Concept.ts';
import { soundConcept } from '../project-imports/samples/soundConcept.ts';
import { found } from '../Refusal.ts';
import type { ImportRecord } from '../records/projectImports.ts';
import type { AnyColumn, SheetName } from '../records/sheets.ts';
import { type StartedServer, startServer } from '../startServer.ts';
import { TestClient } from '../TestClient.ts';
import { TestImport } from '../TestImport.ts';
import { conflictRequests } from './conflictRequests.ts';
import { workbookType } from './importRequests.ts';
import { workbookRequests } from './workbookRequests.ts';

let server: StartedServer;
let office: TestClient;
beforeAll(async () => {
  server = await startServer({ forTests: true });
  office = await TestClient.signedIn(server.address, 'office');
});
afterAll(() => server.close());

/**
 * Previews the workbook as a new import, separate from the one that it may have been exported
 * from. Only the parsed session is returned, not the status.
 */
async function upload(workbook: Buffer) {
  const headers = { 'Content-Type': workbookType, 'X-Import-Filename': 'Lindenhof.xlsx' };
  const file = new Blob([new Uint8Array(workbook)]);
  return ImportSession.parse(
    (await office.send('POST', '/project-imports/excel/preview', file, headers)).body,
  );
}

/**
 * Creates the import and binds the helpers to its path. Take correct where a request must succeed,
 * and send where the status or the code of a refusal matters, since correct keeps only the parsed
 * body.
 */
function importConcept(concept: Concept) {
  const mended = new TestImport(server, office, concept);
  const { path } = mended;
  return {
    path,
    send: (below: string, body: object) => mended.send(below, body),
    correct: async (below: string, body: object) =>
      ImportSession.parse((await mended.send(below, body)).body),
    rows: async (query: string) => ExcelRowPage.parse((await office.get(`${path}/excel-rows?${query}`)).body),
  };
}

it('shows the original value of a cell, a suggested correction, and the name of the object it refers to', async () => {
  // Each entry gives the sheet, the row, the heading of the column and the wrong value. Rows count
  // as in Excel, so the first line below the headings is row 2.
  const mistakes: readonly [SheetName, number, AnyColumn, string][] = [
    ['Cables', 5, 'MicroductColor', 'neongelb'],
    ['Connections', 3, 'FromId', 'm-1'],
    ['Connections', 5, 'ConnectionType', 'DIRECT'],
    ['SpliceMap', 3, 'SpliceType', 'SPLICEE'],
  ];
  // Applies the mistakes one after another, each to the result of the one before, starting from
  // soundConcept.
  const concept = mistakes.reduce<Concept>((before, mistake) => changeCell(before, ...mistake), soundConcept);
  const { rows, correct } = importConcept(concept);
  const { suggestions, referenceLabels } = await rows('sheet=Connections');
  expect(suggestions).toEqual([
    { row: 3, column: 'C', value: 'M-1' },
    { row: 5, column: 'F', value: 'BRANCH' },
  ]);
  expect(referenceLabels).toMatchObject({ 'K-1': 'HK 1', 'M-1': 'S-101 · M1', 'P-1': 'PoP-01' });
  // Asking for a single row still brings the suggestion for it.
  expect((await rows('sheet=SpliceMap&row=3')).suggestions).toMatchObject([{ value: 'SPLICE' }]);
  expect((await rows('sheet=Cables')).suggestions).toEqual([{ row: 5, column: 'I', value: 'gelb' }]);

  const cell = { sheet: 'Cables', row: 5, column: 'I' };
  // The correction keeps the value from the file next to the new one, and the suggestion goes once
  // the cell is right.
  await correct('excel-correction', { ...cell, value: 'gelb' });
  const corrections = [{ row: 5, column: 'I', value: 'gelb', originalValue: 'neongelb' }];
  expect(await rows('sheet=Cables')).toMatchObject({ corrections, suggestions: [] });
  // Going back to the value from the file dissolves the correction instead of recording another
  // one.
  await correct('excel-correction', { ...cell, value: 'neongelb' });
  expect((await rows('sheet=Cables')).corrections).toEqual([]);
});

it('finds rows by page, number and text, including the names of objects that they refer to', async () => {
  const { rows } = importConcept(soundConcept);
  // Puts the total first and the row numbers after it: [16, 12, 13, 14] means 16 rows in total and
  // three of them on this page.
  const numbers = async (query: string) => {
    const page = await rows(`sheet=SpliceMap&${query}`);
    return [page.totalRows, ...page.rows.map(({ row }) => row)];
  };
  // The data starts at row 2, so an offset of 10 skips rows 2 to 11 and the page begins at 12. The
  // total stays 16 for a page or a single row, but counts only the matches of a search.
  expect(await numbers('offset=10&limit=3')).toEqual([16, 12, 13, 14]);
  expect(await numbers('row=9')).toEqual([16, 9]);
  expect(await numbers('search=ahornweg')).toEqual([2, 14, 15]);
  expect(await numbers('search=VK 201')).toEqual([2, 2, 3]);
});

it('adds rows below all others, and never reuses their numbers', async () => {
  const { rows, send, correct } = importConcept(soundConcept);
  // soundConcept fills rows 2 and 3 of this sheet, so the first two rows added here become 4 and
  // 5.
  const add = (id: string) =>
    correct('excel-added-row', { sheet: 'EVS', cells: { A: id, B: id, D: ' ' }, reason: 'Fehlt' });
  const countEvs = ({ summary }: ImportSession) => summary.counts.evsUnits;
  expect(countEvs(await add('3'))).toBe(3);
  await add('4');
  expect(countEvs(await correct('excel-added-row/remove', { sheet: 'EVS', row: 5 }))).toBe(3);
  expect(countEvs(await correct('excel-added-row/remove', { sheet: 'EVS', row: 4 }))).toBe(2);
  // Rows 4 and 5 are gone by now, yet the new row must get 6. The history names rows by their
  // number, so a reused one would mix up two different rows there.
  await add('5');
  const page = await rows('sheet=EVS');
  expect(page.rows.map(({ row }) => row)).toEqual([2, 3, 6]);
  expect(page).toMatchObject({ addedRows: [{ row: 6 }], corrections: [] });
  // Row 2 comes from the file itself, and only added rows can be removed.
  const { status, body } = await send('excel-added-row/remove', { sheet: 'EVS', row: 2 });
  expect([status, body.code]).toEqual([422, 'EXCEL_FIELD_NOT_EDITABLE']);
});

describe('the automatic POP of a workbook without POP rows', () => {
  // Imports soundConcept without its PoP rows and confirms the automatic POP, which is where both
  // tests begin.
  const start = async () => {
    const own = importConcept({ ...soundConcept, PoP: [] });
    const review = async (decision: string, members?: object) => {
      // Reads the import anew for each decision, because the request carries the review revision
      // and the model hash that it is based on. Values kept from an earlier decision could be out
      // of date.
      const { sourceMetadata, normalizedModelHash } = ImportSession.parse((await office.get(own.path)).body);
      const state = {
        expectedRevision: sourceMetadata.popReviewRevision,
        expectedHash: normalizedModelHash,
      };
      const decided = { ...state, nodeId: 'pop:auto', decision, ...members };
      return ImportSession.parse((await office.send('POST', `${own.path}/pop-review`, decided)).body);
    };
    await review('CONFIRM', { designation: 'PoP Nord', physicalType: 'MFG', address: 'Am Ring 1' });
    return { ...own, review };
  };

  it('can only be replaced by a row after its confirmation was withdrawn', async () => {
    const { send, correct, review } = await start();
    const row = { sheet: 'PoP', cells: { A: 'P-1', B: 'PoP-01' }, reason: 'Laut Plan' };
    // The same row is refused here and accepted after the rejection, so the cause is the
    // confirmation and not the row.
    expect((await send('excel-added-row', row)).body.code).toBe('EXCEL_POP_REVIEW_REBASE_REQUIRED');
    await review('REJECT');
    expect((await correct('excel-added-row', row)).previewModel?.pops).toMatchObject([{ key: 'pop:P-1' }]);
  });

  it('is part of the exported workbook, so that nobody has to confirm it again', async () => {
    const { path, review } = await start();
    // The import is not valid after this decision, but can still be exported. Uploaded again, it
    // has no errors and a single POP with the confirmed data.
    expect((await review('LINK_REFERENCE', { referenceKey: 'pop:P-1' })).summary.valid).toBe(false);
    const again = await upload((await office.get(`${path}/excel-export`)).body);
    expect(again.errors).toEqual([]);
    const pop = { designation: 'PoP Nord', physicalType: 'MFG', address: 'Am Ring 1' };
    expect(again.previewModel?.pops).toMatchObject([pop]);
  });
});

it('confirms thousands of rows at once, but only in the column for the review status', async () => {
  const lines = Array.from({ length: 5000 }, (_, at) => {
    return ['M-1', '', '', 'K-1', at + 1, 'RESERVE', '', '', '', 'REVIEW_REQUIRED', ''];
  });
  // Index 2 is column C, RezizCount. K-1 gets 12 × 2048 = 24576, which leaves room for the numbers
  // 1 to 5000 in column E of the lines above.
  const cables = soundConcept.Cables.map((line) => (line[0] === 'K-1' ? line.with(2, 12 * 2048) : line));
  const { send, correct, rows } = importConcept({ ...soundConcept, Cables: cables, SpliceMap: lines });
  // Edits one column in all 5000 rows. The line at index 0 is row 2, so the last one is row 5001.
  const confirm = (column: string) => ({
    edits: lines.map((_, at) => ({ sheet: 'SpliceMap', row: at + 2, column, value: 'CONFIRMED' })),
    reason: 'Mit dem Plan verglichen',
  });
  // Both batches have the same size and value and differ only in the column, so the refusal is
  // about column E.
  const refusal = await send('excel-corrections/batch', confirm('E'));
  expect(refusal.body.code).toBe('EXCEL_FIELD_NOT_EDITABLE');
  const { errors } = await correct('excel-corrections/batch', confirm('J'));
  // Looks for this code alone, since the replaced SpliceMap may cause other errors that don't
  // matter here.
  expect(errors.filter(({ code }) => code === 'SOURCE_SPLICE_REVIEW_REQUIRED')).toEqual([]);
  // Skips 4980 of the 5000 rows, which leaves rows 4982 to 5001.
  expect((await rows('sheet=SpliceMap&offset=4980')).rows.at(-1)?.cells).toMatchObject({ J: 'CONFIRMED' });
});

it('exports a corrected workbook that can be uploaded again', async () => {
  const faulty = changeCell(soundConcept, 'Cables', 2, 'RezizCount', 'viele');
  const { path, correct } = importConcept(faulty);
  await correct('excel-correction', { sheet: 'Cables', row: 2, column: 'C', value: '96' });
  await correct('excel-added-row', { sheet: 'EVS', cells: { A: 'E-8', B: '8' }, reason: 'Fehlt' });
  await correct('excel-added-row', { sheet: 'EVS', cells: { A: 'E-9', B: '9' }, reason: 'Fehlt' });
  // Removes the first of the two added rows and keeps row 5, so the export has to cope with a gap.
  // mended is the state after the last change, which the uploaded file must reproduce.
  const mended = await correct('excel-added-row/remove', { sheet: 'EVS', row: 4 });
  const file = await office.get(`${path}/excel-export`);
  expect(file.headers.get('Content-Type')).toBe(workbookType);
  const again = await upload(file.body);
  expect(again.errors).toEqual([]);
  expect(again.previewModel).toEqual(mended.previewModel);
});

it('records who changed which cell, with its old and new value and the reason', async () => {
  // The empty address is the only error of this import. The first correction clears it, hence the
  // counts 1 and 0 in the oldest entry.
  const { path, send, correct } = importConcept(changeCell(soundConcept, 'KVz', 3, 'Address', ''));
  await correct('excel-correction', {
    sheet: 'KVz',
    row: 3,
    column: 'C',
    value: 'Am Ring 1',
    reason: ' Plan ',
  });
  await correct('excel-correction', { sheet: 'KVz', row: 3, column: 'C', value: 'Am Ring 2' });
  // Repeats the correction as after a lost answer, which must change nothing.
  await correct('excel-correction', { sheet: 'KVz', row: 3, column: 'C', value: 'Am Ring 2' });
  await correct('excel-added-row', { sheet: 'EVS', cells: { A: 'E-3' }, reason: 'Fehlt' });
  await correct('excel-correction', { sheet: 'EVS', row: 4, column: 'B', value: '3' });
  await correct('excel-added-row/remove', { sheet: 'EVS', row: 4 });
  const action = { kind: 'ADD_EVS', evsNumber: 7 };
  await send('engineering-review/action', { dryRun: false, action });
  const { entries } = RevisionHistory.parse((await office.get(`${path}/history`)).body);
  // Flattens an entry into its reason and one text for each change. A missing value must be an
  // empty string to leave a gap beside the arrow, since null would be printed as a word.
  const told = entries.map(({ changes, reason }) => {
    return [reason, ...changes.map(({ field, oldValue, newValue }) => `${field}: ${oldValue} > ${newValue}`)];
  });
  // The newest entry comes first. Seven requests leave six entries, because the repeated
  // correction adds none, and the reason loses the spaces around it.
  expect(told).toEqual([
    [undefined, 'EvsId:  > E-7', 'EvsNumber:  > 7'],
    [undefined, 'EvsId: E-3 > ', 'EvsNumber: 3 > '],
    [undefined, 'EvsNumber:  > 3'],
    ['Fehlt', 'EvsId:  > E-3'],
    [undefined, 'Address: Am Ring 1 > Am Ring 2'],
    ['Plan', 'Address:  > Am Ring 1'],
  ]);
  // The action's row is 5 and not 4, because row 4 was already used by the row that was removed.
  expect(entries[0]).toMatchObject({ action: 'EVS 7 angelegt', changes: [{ row: 5 }, { row: 5 }] });
  expect(entries[0]?.objectLabel).toBeUndefined();
  expect(entries.at(-1)).toMatchObject({
    ...{ action: 'KVz, Zeile 3: Address', actor: { login: 'office' } },
    revalidationResult: { previousErrorCount: 1, errorCount: 0 },
  });
});

describe('corrections', () => {
  // Takes the POST requests from the lists themselves, so a request that is added there is tested
  // here without further work.
  const requests = [...workbookRequests, ...conflictRequests].filter(({ method }) => method === 'POST');
  // Sends each request with an empty body and collects the codes. A set with a single code means
  // that all requests agree, and that the state of the import is judged before the input.
  const codesOf = async ({ id }: ImportRecord) => {
    const answers = await Promise.all(
      requests.map(({ path }) => office.send('POST', path.replace(':sessionId', id), {})),
    );
    return new Set(answers.map(({ body }) => body.code));
  };

  it('are refused once the project exists', async () => {
    const { draft } = new TestImport(server, office, soundConcept);
    // Sets the status directly in the record, which spares the test from applying the import.
    draft.status = 'APPLIED';
    expect(await codesOf(draft)).toEqual(new Set(['REVIEW_REVISION_STALE']));
  });

  it('are refused for a PDF import, which has no workbook', async () => {
    // The server's records must already hold a PDF import, since no test here creates one.
    const plan = [...server.store.records.imports.values()].find(({ source }) => source.kind === 'PDF');
    expect(await codesOf(found(plan))).toEqual(new Set(['EXCEL_SOURCE_NOT_STORED']));
  });
});
