import { type ApiPath, apiPath, withQuery } from '../../core/api/apiPath.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { sendWrite, serverWrite } from '../../core/api/serverWrite.ts';
import { ImportSession } from '../../core/contracts/projectImports.ts';
import { importPath } from './importPath.ts';

/** What a correction was made on. The service refuses it once that has changed. */
export type EditedState = {
  readonly expectedVersion: number;
  readonly expectedModelHash: string;
};

interface RowSearch {
  readonly sheet: string;
  readonly offset: number;
  readonly row?: number;
  readonly search?: string;
}

const ROWS_PER_PAGE = '20';

/** A page of the rows that were uploaded, with their corrections. */
export function fetchExcelRows(
  sessionId: string,
  { sheet, offset, row, search = '' }: RowSearch,
): Promise<unknown> {
  const filters = { sheet, offset, limit: ROWS_PER_PAGE, row, search: search.trim() || undefined };
  return apiFetch(withQuery(importPath(sessionId, apiPath`/excel-rows`), filters));
}

export type CellEdit = {
  readonly sheet: string;
  readonly row: number;
  readonly column: string;
  readonly value: string;
};

export function saveExcelCorrection(
  sessionId: string,
  input: EditedState & CellEdit & { readonly panelNumber?: number; readonly reason?: string },
): Promise<ImportSession> {
  return correct(sessionId, apiPath`/excel-correction`, input);
}

export function saveExcelCorrectionsBatch(
  sessionId: string,
  input: EditedState & { readonly edits: readonly CellEdit[]; readonly reason: string },
): Promise<ImportSession> {
  return correct(sessionId, apiPath`/excel-corrections/batch`, input);
}

export function addExcelRow(
  sessionId: string,
  input: EditedState & {
    readonly sheet: string;
    /** By column letter. */
    readonly cells: Readonly<Record<string, string>>;
    readonly reason: string;
  },
): Promise<ImportSession> {
  return correct(sessionId, apiPath`/excel-added-row`, input);
}

export function removeExcelRow(
  sessionId: string,
  input: EditedState & Pick<CellEdit, 'sheet' | 'row'>,
): Promise<ImportSession> {
  return correct(sessionId, apiPath`/excel-added-row/remove`, input);
}

async function correct<Input extends EditedState>(
  sessionId: string,
  below: ApiPath,
  input: Input,
): Promise<ImportSession> {
  return ImportSession.parse(
    await sendWrite(serverWrite<Input>('POST', importPath(sessionId, below), input)),
  );
}

export function fetchConflicts(sessionId: string): Promise<unknown> {
  return apiFetch(importPath(sessionId, apiPath`/conflicts`));
}

/** Beside the members of its kind. */
export type ConflictDecision = EditedState & {
  readonly conflictId: string;
  readonly objectLabel: string;
  readonly reason: string;
  readonly actionKind: string;
};

export function resolveConflict<Decision extends ConflictDecision>(
  sessionId: string,
  decision: Decision,
): Promise<unknown> {
  const path = importPath(sessionId, apiPath`/resolve-conflict`);
  return sendWrite(serverWrite<Decision>('POST', path, decision));
}

export function fetchImportHistory(sessionId: string): Promise<unknown> {
  return apiFetch(importPath(sessionId, apiPath`/history`));
}
