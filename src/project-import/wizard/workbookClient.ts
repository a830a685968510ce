import { type ApiPath, apiPath, withQuery } from '../../core/api/apiPath.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { sendWrite, serverWrite } from '../../core/api/serverWrite.ts';
import {
  type AddedRowInput,
  ConflictAnswer,
  type ConflictDecision,
  type ExcelBatchInput,
  type ExcelCorrectionInput,
  ExcelRowPage,
  type RemovedRowInput,
} from '../../core/contracts/importWorkbook.ts';
import { ImportSession } from '../../core/contracts/projectImports.ts';
import { importPath } from './importPath.ts';

export interface RowSearch {
  readonly sheet: string;
  readonly offset: number;
  readonly row?: number | undefined;
  readonly search?: string;
}

export const ROWS_PER_PAGE = 20;

/** Below the import's own path: a page of the rows that were uploaded, with their corrections. */
export function excelRowsPath({ sheet, offset, row, search = '' }: RowSearch): ApiPath {
  const filters = { sheet, offset, limit: ROWS_PER_PAGE, row, search: search.trim() || undefined };
  return withQuery(apiPath`/excel-rows`, filters);
}

/** The rows as they are this moment, to learn what became of a write. */
export async function fetchExcelRows(sessionId: string, rows: RowSearch): Promise<ExcelRowPage> {
  return ExcelRowPage.parse(await apiFetch(importPath(sessionId, excelRowsPath(rows))));
}

export function saveExcelCorrection(sessionId: string, input: ExcelCorrectionInput): Promise<ImportSession> {
  return correct(sessionId, apiPath`/excel-correction`, input);
}

export function saveExcelCorrectionsBatch(sessionId: string, input: ExcelBatchInput): Promise<ImportSession> {
  return correct(sessionId, apiPath`/excel-corrections/batch`, input);
}

export function addExcelRow(sessionId: string, input: AddedRowInput): Promise<ImportSession> {
  return correct(sessionId, apiPath`/excel-added-row`, input);
}

export function removeExcelRow(sessionId: string, input: RemovedRowInput): Promise<ImportSession> {
  return correct(sessionId, apiPath`/excel-added-row/remove`, input);
}

async function correct<Input extends Record<string, unknown>>(
  sessionId: string,
  below: ApiPath,
  input: Input,
): Promise<ImportSession> {
  return ImportSession.parse(
    await sendWrite(serverWrite<Input>('POST', importPath(sessionId, below), input)),
  );
}

export async function resolveConflict(
  sessionId: string,
  decision: ConflictDecision,
): Promise<ConflictAnswer> {
  const path = importPath(sessionId, apiPath`/resolve-conflict`);
  return ConflictAnswer.parse(await sendWrite(serverWrite<ConflictDecision>('POST', path, decision)));
}
