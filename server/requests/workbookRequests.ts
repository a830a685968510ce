/*
 * Serves an administrator's requests to read, correct and export the rows of an imported workbook.
 * The changing requests share one path: readCorrection yields the draft and the checked input, a
 * function from correctRows.ts turns them into a summary and edits, and correct applies these and
 * answers with the import. A new kind of change therefore only has to produce a summary and edits.
 */
import {
  AddedRowInput,
  ExcelBatchInput,
  ExcelCorrectionInput,
  RemovedRowInput,
} from '../../src/core/contracts/importWorkbook.ts';
import type { ImportAnswer } from '../../src/core/contracts/projectImports.ts';
import { FileAnswer } from '../http/FileAnswer.ts';
import { request, type SignedInCall } from '../http/request.ts';
import type { FullImport } from '../project-imports/modelOf.ts';
import { type Correction, correctImport } from '../project-imports/workbook/correctImport.ts';
import {
  addRow,
  editCells,
  protectConfirmedPop,
  removeRow,
} from '../project-imports/workbook/correctRows.ts';
import { describeRows, RowQuery } from '../project-imports/workbook/describeRows.ts';
import { answerImport, languageOf, workbookType } from './importRequests.ts';
import { bulkRules, readCorrection, workbookOf } from './readCorrection.ts';

/**
 * The rows of an imported workbook: reading, correcting, adding and removing them, and exporting the corrected
 * file.
 */
export const workbookRequests = [
  request('GET /project-imports/:sessionId/excel-rows', { adminOnly: true }, (call) =>
    describeRows(workbookOf(call), RowQuery.parse(Object.fromEntries(call.query)), languageOf(call)),
  ),

  request('GET /project-imports/:sessionId/excel-export', { adminOnly: true }, async (call) => {
    const draft = workbookOf(call);
    // Loads the writer on demand, so that a server on which nobody exports doesn't have to load it
    // for this request.
    const { writeCorrected } = await import('../project-imports/workbook/writeCorrected.ts');
    return new FileAnswer(await writeCorrected(draft, languageOf(call)), workbookType);
  }),

  request('POST /project-imports/:sessionId/excel-correction', bulkRules, (call) => {
    const { draft, input } = readCorrection(call, ExcelCorrectionInput);
    const { sheet, row, column, value, reason = null } = input;
    // A single correction is a batch of one, so both requests follow the rules in editCells.
    return correct(call, draft, reason, editCells(draft, [{ sheet, row, column, value }]));
  }),

  request('POST /project-imports/:sessionId/excel-corrections/batch', bulkRules, (call) => {
    const { draft, input } = readCorrection(call, ExcelBatchInput);
    return correct(call, draft, input.reason, editCells(draft, input.edits));
  }),

  request('POST /project-imports/:sessionId/excel-added-row', bulkRules, (call) => {
    const { draft, input } = readCorrection(call, AddedRowInput);
    return correct(call, draft, input.reason, addRow(draft, input.sheet, input.cells));
  }),

  request('POST /project-imports/:sessionId/excel-added-row/remove', bulkRules, (call) => {
    const { draft, input } = readCorrection(call, RemovedRowInput);
    // A removal has no reason in its input, so its history entry has none either.
    return correct(call, draft, null, removeRow(draft, input.sheet, input.row));
  }),
];

/**
 * Applies prepared edits to the draft and returns the import as it is afterwards.
 */
function correct(
  call: SignedInCall,
  draft: FullImport,
  reason: string | null,
  { summary, edits }: Pick<Correction, 'summary' | 'edits'>,
): ImportAnswer {
  const language = languageOf(call);
  // Has to come before correctImport: if it throws, the request ends before call.change() is
  // called and the edits are applied.
  protectConfirmedPop(draft, edits, language);
  correctImport(draft, call.change(), language, {
    ...{ panel: 'ROWS', action: summary.code, objectLabel: null, summary, reason, edits, deferred: [] },
  });
  // Built after the correction, so the client gets the new model, counts and errors without asking
  // again.
  return answerImport(call, draft);
}
