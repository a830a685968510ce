import { type ApiPath, apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { type PrepareSearch, searchChange, searchIn } from '../../core/api/findWritten.ts';
import { joinRunning } from '../../core/api/joinRunning.ts';
import {
  LONG_REQUEST_TIMEOUT_MS,
  REQUEST_TIMEOUT_MS,
  SLOWEST_UPLOAD_BYTES_PER_MS,
} from '../../core/api/requestTimeout.ts';
import { apiFetch, serverClient } from '../../core/api/serverClient.ts';
import { type EmptyInput, type ServerWrite, serverWrite } from '../../core/api/serverWrite.ts';
import { settleWrite } from '../../core/api/settleWrite.ts';
import {
  type ApplyInput,
  ApplyResult,
  type ApprovalInput,
  type ConnectionReview,
  ImportAnswer,
  type ImportDiff,
  ImportDiffAnswer,
  ImportSession,
  isFullSession,
  PartialPdfAnalysis,
  type PopReview,
  type ReviewActionInput,
} from '../../core/contracts/projectImports.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { downloadFile } from '../../core/platform/shareOrDownload.ts';
import type { ImportFormat } from '../upload/checkImportFile.ts';
import { importDraftsQuery } from '../upload/importDraftsQuery.ts';
import type { ImportRequest } from './ImportRequest.ts';
import { importPath } from './importPath.ts';
import { isApprovedAs, isConnectionReviewed, isPopReviewed, isReadingReviewed } from './isReviewed.ts';
import { UnreadableFileError } from './UnreadableFileError.ts';

const imports = apiPath`/project-imports`;
/** The service checks the whole import on every change and every read. */
const longWork = { timeoutMs: LONG_REQUEST_TIMEOUT_MS };

export async function fetchImportSession(sessionId: string, signal?: AbortSignal): Promise<ImportAnswer> {
  return readAnswer(ImportAnswer, await apiFetch(importPath(sessionId), { signal, ...longWork }));
}

export async function fetchImportDiff(sessionId: string): Promise<ImportDiff> {
  const path = importPath(sessionId, apiPath`/diff`);
  return readAnswer(ImportDiffAnswer, await apiFetch(path, longWork)).diff;
}

const contentTypes = {
  excel: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  pdf: 'application/pdf',
} as const satisfies Readonly<Record<ImportFormat, string>>;

/** Tells one upload from another. */
type UploadedFile = {
  readonly fileName: string;
  readonly byteCount: number;
  readonly changedAt: number;
};

/**
 * Both uploads return a partial analysis if the service could read only a part of the file. Aborting an upload
 * rejects immediately and cancels its request.
 */
export function uploadExcelPreview(file: File, signal?: AbortSignal): ImportRequest<ImportAnswer> {
  return upload(file, 'excel', signal);
}

export function uploadPdfPreview(file: File, signal?: AbortSignal): ImportRequest<ImportAnswer> {
  return upload(file, 'pdf', signal);
}

function upload(file: File, format: ImportFormat, signal?: AbortSignal): ImportRequest<ImportAnswer> {
  const path = joinPaths(imports, apiPath`/${format}/preview`);
  const { name: fileName, size: byteCount, lastModified: changedAt } = file;
  const described = { fileName, byteCount, changedAt };
  const timeoutMs = LONG_REQUEST_TIMEOUT_MS + byteCount / SLOWEST_UPLOAD_BYTES_PER_MS;
  return {
    write: serverWrite<UploadedFile>('POST', path, described, searchUploaded(file), { timeoutMs }),
    contract: ImportAnswer,
    settle(cache, write) {
      const untilAborted = (answer: Promise<unknown>) => Promise.race([rejectOnAbort(signal), answer]);
      const send = () => settleWrite(cache, write, () => sendFile(write, file, format, signal));
      return untilAborted(joinRunning(cache, write, () => untilAborted(send())));
    },
  };
}

function rejectOnAbort(signal: AbortSignal | undefined): Promise<never> {
  return new Promise((_, reject) => {
    if (signal?.aborted) reject(signal.reason);
    signal?.addEventListener('abort', () => reject(signal.reason));
  });
}

function searchUploaded({ name }: File): PrepareSearch {
  return searchIn(importDraftsQuery, ({ items }, before) => {
    const known = new Set(before.items.map(({ sessionId }) => sessionId));
    const isOwn = ({ sourceFilename }: { readonly sourceFilename: string }) => sourceFilename === name.trim();
    const own = items.find((draft) => !known.has(draft.sessionId) && isOwn(draft));
    return own && fetchImportSession(own.sessionId);
  });
}

async function sendFile(
  { path, timeoutMs }: ServerWrite,
  file: File,
  format: ImportFormat,
  signal?: AbortSignal,
) {
  return serverClient.apiFetch(path, {
    method: 'POST',
    body: await readBytes(file),
    headers: {
      'Content-Type': contentTypes[format],
      'X-Import-Filename': encodeURIComponent(file.name.toWellFormed()),
    },
    timeoutMs,
    signal,
  });
}

/** Throws if the file has been saved again since the user selected it: browsers then refuse to read it. */
async function readBytes(file: File): Promise<ArrayBuffer> {
  try {
    return await file.arrayBuffer();
  } catch {
    throw new UnreadableFileError();
  }
}

/**
 * The state of the import on which a decision is based. The service refuses the decision if that state has changed.
 */
export type ReviewedState = {
  readonly expectedRevision: number;
  readonly expectedHash: string;
};

/** Sends a decision about a presumed connection of a partial analysis. */
export function submitRecognitionReview(
  sessionId: string,
  state: ReviewedState,
  review: ConnectionReview,
): ImportRequest<PartialPdfAnalysis> {
  const path = importPath(sessionId, apiPath`/recognition-review`);
  const search = searchImport(sessionId, (now) => isConnectionReviewed(now, state, review));
  return {
    write: serverWrite<ReviewedState & ConnectionReview>(
      'POST',
      path,
      { ...state, ...review },
      search,
      longWork,
    ),
    contract: PartialPdfAnalysis,
  };
}

export function submitPopReview(
  sessionId: string,
  state: ReviewedState,
  review: PopReview,
): ImportRequest<ImportAnswer> {
  const path = importPath(sessionId, apiPath`/pop-review`);
  const search = searchImport(sessionId, (now) => isPopReviewed(now, state, review));
  return {
    write: serverWrite<ReviewedState & PopReview>('POST', path, { ...state, ...review }, search, longWork),
    contract: ImportAnswer,
  };
}

export function submitReviewAction(
  sessionId: string,
  input: ReviewActionInput,
): ImportRequest<ImportSession> {
  const path = importPath(sessionId, apiPath`/review`);
  const search = searchImport(sessionId, (now) => isReadingReviewed(now, input));
  return {
    write: serverWrite<ReviewActionInput>('POST', path, input, search, longWork),
    contract: ImportSession,
  };
}

export function approveImport(sessionId: string, input: ApprovalInput): ImportRequest<ImportSession> {
  const path = importPath(sessionId, apiPath`/approve`);
  const search = searchImport(sessionId, (now) => isApprovedAs(now, input));
  return {
    write: serverWrite<ApprovalInput>('POST', path, input, search, longWork),
    contract: ImportSession,
  };
}

/**
 * For writes that are answered with the import: the current import replaces a lost answer if it contains what was
 * sent.
 */
function searchImport(sessionId: string, isWritten: (now: ImportAnswer) => boolean): PrepareSearch {
  return async () => async () => {
    const now = await fetchImportSession(sessionId);
    return isWritten(now) ? now : undefined;
  };
}

/**
 * Creates the project. This request is never retried automatically: only the user repeats it, with the same key.
 */
export function applyImport(sessionId: string, idempotencyKey: string): ImportRequest<ApplyResult> {
  const path = importPath(sessionId, apiPath`/apply`);
  const search: PrepareSearch = async () => async () => {
    const now = await fetchImportSession(sessionId);
    if (!isFullSession(now) || now.status !== 'APPLIED' || now.projectId == null) return undefined;
    const { projectId, summary } = now;
    return { applied: true, projectId, counts: summary.appliedCounts, idempotent: false };
  };
  return {
    write: serverWrite<ApplyInput>('POST', path, { idempotencyKey }, search, longWork),
    contract: ApplyResult,
  };
}

export function cancelImport(sessionId: string): ServerWrite {
  const search = searchChange(importDraftsQuery, ({ items }) =>
    items.every((draft) => draft.sessionId !== sessionId || draft.displayStage === 'CANCELLED'),
  );
  return serverWrite<EmptyInput>('POST', importPath(sessionId, apiPath`/cancel`), {}, search);
}

export function deleteImport(sessionId: string): ServerWrite {
  return serverWrite<EmptyInput>('DELETE', importPath(sessionId), {}, 'repeatable');
}

export function downloadExcelTemplate(): Promise<void> {
  const path = joinPaths(imports, apiPath`/template/excel`);
  return saveFile(path, 'Duderedi_Reziz_Universal_Excel_Template_v2.xlsx');
}

/** Downloads the workbook with the corrections made in the wizard. */
export function downloadCorrectedExcel(sessionId: string): Promise<void> {
  return saveFile(importPath(sessionId, apiPath`/excel-export`), 'faserkonzept-corrected.xlsx');
}

async function saveFile(path: ApiPath, name: string): Promise<void> {
  const file = await serverClient.fetchFile(path, 'ZIP', { isQuiet: true, ...longWork });
  downloadFile(file, name);
}

/** The browser also opens this path directly, through `buildApiUrl`. */
export function sourcePdfPath(sessionId: string): ApiPath {
  return importPath(sessionId, apiPath`/source-pdf`);
}

export async function fetchSourcePdf(sessionId: string): Promise<Uint8Array> {
  const file = await serverClient.fetchFile(sourcePdfPath(sessionId), 'PDF', {
    timeoutMs: REQUEST_TIMEOUT_MS,
  });
  return new Uint8Array(await file.arrayBuffer());
}
