import { type ApiPath, apiPath, withQuery } from '../../core/api/apiPath.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { sendWrite, serverWrite } from '../../core/api/serverWrite.ts';
import {
  type AddedRowInput,
  ConflictAnswer,
  type ConflictDecision,
  ConflictSet,
  type ExcelBatchInput,
  type ExcelCorrectionInput,
  ExcelRowPage,
  type RemovedRowInput,
  RevisionHistory,
} from '../../core/contracts/importWorkbook.ts';
import { ImportSession } from '../../core/contracts/projectImports.ts';
import { importPath } from './importPath.ts';

export interface RowSearch {
  readonly sheet: string;
  readonly offset: number;
  readonly row?: number;
  readonly search?: string;
}

export const ROWS_PER_PAGE = 20;

/** A page of the rows that were uploaded, with their corrections. */
export async function fetchExcelRows(
  sessionId: string,
  { sheet, offset, row, search = '' }: RowSearch,
  signal?: AbortSignal,
): Promise<ExcelRowPage> {
  const filters = { sheet, offset, limit: ROWS_PER_PAGE, row, search: search.trim() || undefined };
  const path = withQuery(importPath(sessionId, apiPath`/excel-rows`), filters);
  return ExcelRowPage.parse(await apiFetch(path, { signal }));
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

export async function fetchConflicts(sessionId: string, signal?: AbortSignal): Promise<ConflictSet> {
  return ConflictSet.parse(await apiFetch(importPath(sessionId, apiPath`/conflicts`), { signal }));
}

export async function resolveConflict(
  sessionId: string,
  decision: ConflictDecision,
): Promise<ConflictAnswer> {
  const path = importPath(sessionId, apiPath`/resolve-conflict`);
  return ConflictAnswer.parse(await sendWrite(serverWrite<ConflictDecision>('POST', path, decision)));
}

export async function fetchImportHistory(sessionId: string, signal?: AbortSignal): Promise<RevisionHistory> {
  return RevisionHistory.parse(await apiFetch(importPath(sessionId, apiPath`/history`), { signal }));
}
