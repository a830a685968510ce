/*
 * Assembles the import model by sending the sheets of a source through a chain of readers and
 * checks that share one Reading. PDF sources get their sheets from readSample, Excel sources from
 * the corrected workbook. The Reading gathers the issues of all steps, and later readers need the
 * results of earlier ones, so the order of the calls matters. The model is put together only at
 * the end.
 */
import type { ImportModel, Lineage } from '../../src/core/contracts/importModel.ts';
import type { ImportChange, ImportSource } from '../records/projectImports.ts';
import type { Sheets } from '../records/sheets.ts';
import { checkColumns } from './checkColumns.ts';
import { checkHeaders } from './checkHeaders.ts';
import { checkMarks } from './checkMarks.ts';
import { checkPopReview } from './checkPopReview.ts';
import { checkSheets } from './checkSheets.ts';
import { Reading } from './Reading.ts';
import { readNetwork } from './readNetwork.ts';
import { readPlans } from './readPlans.ts';
import { readPop } from './readPop.ts';
import { readProjectInfo } from './readProjectInfo.ts';
import { readSample } from './readSample.ts';
import { correctSheets, withoutEmptyRows } from './workbook/correctSheets.ts';
import type { IssueLanguage } from './writeIssue.ts';

/** Builds the project that an import would create now, from its cells and all later decisions. */
export function buildModel(
  source: Exclude<ImportSource, { kind: 'PARTIAL_PDF' }>,
  changes: readonly ImportChange[],
  language: IssueLanguage,
): ImportModel {
  // Both branches return the sheets together with a function for the origin of their rows, so the
  // steps below needn't know which kind of source they read.
  const { sheets, originOf } =
    source.kind === 'PDF' ? readSample(source, changes) : readCorrected(source, changes);
  // Undefined for PDF sources, which skips all checks of formulas, columns, sheets, marks and
  // headers below.
  const workbook = source.kind === 'EXCEL' ? source : undefined;
  const reading = new Reading(sheets, language, originOf, workbook);
  if (workbook) {
    reading.reportFormulas();
    checkColumns(reading, workbook);
    checkSheets(reading, workbook, language);
    checkMarks(reading, workbook);
    // If other sheets are missing, too, there might be no reference to a cable left that would report this sheet.
    reading.requireSheet('Cables');
  }
  const info = readProjectInfo(reading);
  const pop = readPop(reading, changes);
  const network = readNetwork(reading, pop);
  // Takes both pop and network, so it can't move above either of them.
  checkPopReview(reading, pop, network);
  const plans = readPlans(reading, pop, network);
  // Mismatching headers of a recognised plan are part of the plan's review.
  if (workbook) checkHeaders(reading, network, plans);
  const { schachts, muffes, kvzs, evsUnits } = network;
  const sourceType = source.kind === 'PDF' ? 'PDF_RECOGNITION' : 'EXCEL';
  // Row counts and empty formulas are counted in the source's own sheets, not in the corrected
  // ones that the records were read from. A row added by a correction therefore appears among the
  // records but not in sourceRowCounts.
  return {
    schemaVersion: 1,
    sourceMeta: {
      sourceType,
      fileName: source.fileName,
      fileSha256: source.sha256,
      fileBytes: source.byteCount,
      // Includes missing sheets, since the user can add rows to them.
      sheetNames: workbook ? [...new Set([...workbook.sheetNames, ...workbook.missingSheets])] : [],
      sourceRowCounts: Object.fromEntries(
        Object.entries(source.sheets).map(([name, rows]) => [name, rows.length]),
      ),
      documentVersion: info.documentVersion,
      customer: info.customer,
      designer: info.designer,
      formulaCellsCount: workbook?.formulaCells ?? 0,
      emptyFormulaCacheCount: countEmptyFormulas(source.sheets),
      popAutoCreated: pop.isAutoCreated,
      reviewedAutoPopCableKeys: [...pop.reviewedCableKeys],
      reviewedAutoPopEvsKeys: [...pop.reviewedEvsKeys],
    },
    project: info.project,
    pops: pop.pops.map((node) => ({ ...node, evsCount: evsUnits.length })),
    evsUnits,
    schachts,
    muffes,
    kvzs,
    ...plans,
    issues: reading.issues,
    sourceLineage: {
      sourceType,
      sourceDocumentHash: source.sha256,
      sourceKey: source.fileName,
      corrections: [],
    },
  };
}

function countEmptyFormulas(sheets: Sheets): number {
  // Only cells that are present with an empty text count. A row with the cells { A: '', B: 'x' }
  // adds 1, and a cell without an entry adds nothing.
  const texts = Object.values(sheets).flatMap((rows) => rows.flatMap(({ cells }) => Object.values(cells)));
  return texts.filter((text) => text === '').length;
}

function readCorrected(
  { sheets }: Extract<ImportSource, { kind: 'EXCEL' }>,
  changes: readonly ImportChange[],
) {
  // Corrections are applied first, so that empty rows are judged by their corrected cells: a row
  // that the user has filled stays.
  return {
    sheets: withoutEmptyRows(correctSheets(sheets, changes)),
    // Rows of a workbook need no lineage beyond their own, so nothing is added to it.
    originOf: (): Partial<Lineage> => ({}),
  };
}
