import { type ApiPath, apiPath } from '../../core/api/apiPath.ts';
import { type PrepareSearch, searchIn } from '../../core/api/findWritten.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import {
  type AddedRowInput,
  ConflictAnswer,
  type ConflictDecision,
  ConflictSet,
  type ExcelBatchInput,
  type ExcelCorrectionInput,
  type RemovedRowInput,
  type RevalidationResult,
  RevisionHistory,
} from '../../core/contracts/importWorkbook.ts';
import { ImportSession } from '../../core/contracts/projectImports.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { areWritten, fetchLastRows, holdsAddedRow } from '../workbook/lastRows.ts';
import { fetchExcelRows } from './excelRows.ts';
import type { ImportRequest } from './ImportRequest.ts';
import { fetchImportSession } from './importClient.ts';
import { importPartQuery } from './importPartQuery.ts';
import { importPath } from './importPath.ts';

/** The service checks the whole import again with every change. */
const longWork = { timeoutMs: LONG_REQUEST_TIMEOUT_MS };

export function saveExcelCorrection(
  sessionId: string,
  input: ExcelCorrectionInput,
): ImportRequest<ImportSession> {
  return correct(sessionId, apiPath`/excel-correction`, input, () => areWritten(sessionId, [input]));
}

export function saveExcelCorrectionsBatch(
  sessionId: string,
  input: ExcelBatchInput,
): ImportRequest<ImportSession> {
  return correct(sessionId, apiPath`/excel-corrections/batch`, input, () =>
    areWritten(sessionId, input.edits),
  );
}

export function addExcelRow(sessionId: string, input: AddedRowInput): ImportRequest<ImportSession> {
  const isThere = async () =>
    holdsAddedRow((await fetchLastRows(sessionId, input.sheet)).page, input.cells) &&
    // An identical row may have existed before.
    (await readVersion(sessionId)) > input.expectedVersion;
  return { ...correct(sessionId, apiPath`/excel-added-row`, input, isThere), isCreation: true };
}

export function removeExcelRow(sessionId: string, input: RemovedRowInput): ImportRequest<ImportSession> {
  const { sheet, row } = input;
  const isGone = async () => (await fetchExcelRows(sessionId, { sheet, row, offset: 0 })).rows.length === 0;
  return correct(sessionId, apiPath`/excel-added-row/remove`, input, isGone);
}

type Correction = ExcelCorrectionInput | ExcelBatchInput | AddedRowInput | RemovedRowInput;

function correct(
  sessionId: string,
  below: ApiPath,
  input: Correction,
  isWritten: () => Promise<boolean>,
): ImportRequest<ImportSession> {
  // The rows are fetched first, so that the import is at least as recent as they are.
  const search: PrepareSearch = async () => async () =>
    (await isWritten()) ? fetchImportSession(sessionId) : undefined;
  return {
    write: serverWrite<Correction>('POST', importPath(sessionId, below), input, search, longWork),
    contract: ImportSession,
  };
}

async function readVersion(sessionId: string): Promise<number> {
  return readAnswer(ImportSession, await fetchImportSession(sessionId)).version;
}

/** `before` is the import on which the decision is based. */
export function resolveConflict(
  before: ImportSession,
  decision: ConflictDecision,
): ImportRequest<ConflictAnswer> {
  const { sessionId } = before;
  const path = importPath(sessionId, apiPath`/resolve-conflict`);
  const search = searchIn(
    importPartQuery(before, 'history', fetchImportHistory),
    async ({ entries }, known) => {
      const knownIds = new Set(known.entries.map(({ id }) => id));
      const isMade = entries.some(
        ({ id, actionKind, reason }) =>
          !knownIds.has(id) && actionKind === decision.actionKind && reason === decision.reason,
      );
      if (!isMade) return undefined;
      const session = readAnswer(ImportSession, await fetchImportSession(sessionId));
      const conflicts = await fetchConflicts(sessionId);
      return { conflicts, session, revalidationResult: compareSessions(before, session) };
    },
  );
  return {
    write: serverWrite<ConflictDecision>('POST', path, decision, search, longWork),
    contract: ConflictAnswer,
  };
}

function compareSessions(
  { summary: before }: ImportSession,
  { summary: after }: ImportSession,
): RevalidationResult {
  const { errorCount, warningCount } = after.counts;
  return {
    canApply: after.canApply === true,
    resolvedErrorsCount: Math.max(0, before.counts.errorCount - errorCount),
    errorCount,
    warningCount,
    newErrorsCount: 0,
  };
}

export async function fetchConflicts(sessionId: string, signal?: AbortSignal): Promise<ConflictSet> {
  const path = importPath(sessionId, apiPath`/conflicts`);
  return readAnswer(ConflictSet, await apiFetch(path, { signal, ...longWork }));
}

/** Fetches all corrections of the workbook. */
export async function fetchImportHistory(sessionId: string, signal?: AbortSignal): Promise<RevisionHistory> {
  const path = importPath(sessionId, apiPath`/history`);
  return readAnswer(RevisionHistory, await apiFetch(path, { signal, ...longWork }));
}
