import { type ApiPath, apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { apiFetch, serverClient } from '../../core/api/serverClient.ts';
import { type EmptyInput, type ServerWrite, sendWrite, serverWrite } from '../../core/api/serverWrite.ts';
import {
  type ApplyInput,
  ApplyResult,
  type ApprovalInput,
  type ConnectionReview,
  ImportAnswer,
  type ImportDiff,
  ImportDiffAnswer,
  ImportSession,
  PartialPdfAnalysis,
  type PopReview,
  type ReviewActionInput,
} from '../../core/contracts/projectImports.ts';
import { shareOrDownload } from '../../core/platform/shareOrDownload.ts';
import type { ImportFormat } from '../upload/checkImportFile.ts';
import { importPath } from './importPath.ts';
import { UnreadableFileError } from './UnreadableFileError.ts';

const imports = apiPath`/project-imports`;

export async function fetchImportSession(sessionId: string, signal?: AbortSignal): Promise<ImportAnswer> {
  return ImportAnswer.parse(await apiFetch(importPath(sessionId), { signal }));
}

export async function fetchImportDiff(sessionId: string): Promise<ImportDiff> {
  return ImportDiffAnswer.parse(await apiFetch(importPath(sessionId, apiPath`/diff`))).diff;
}

const contentTypes = {
  excel: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  pdf: 'application/pdf',
} as const satisfies Readonly<Record<ImportFormat, string>>;

/** Both answer with a partial analysis when the service could read only a part of the file. */
export function uploadExcelPreview(file: File): Promise<ImportAnswer> {
  return upload(file, 'excel');
}

export function uploadPdfPreview(file: File): Promise<ImportAnswer> {
  return upload(file, 'pdf');
}

async function upload(file: File, format: ImportFormat): Promise<ImportAnswer> {
  const answer = await serverClient.apiFetch(joinPaths(imports, apiPath`/${format}/preview`), {
    method: 'POST',
    body: await readBytes(file),
    headers: {
      'Content-Type': contentTypes[format],
      'X-Import-Filename': encodeURIComponent(file.name.toWellFormed()),
    },
  });
  return ImportAnswer.parse(answer);
}

/** A file that was saved anew since it was chosen can't be read any more. */
async function readBytes(file: File): Promise<ArrayBuffer> {
  try {
    return await file.arrayBuffer();
  } catch {
    throw new UnreadableFileError();
  }
}

/** What a decision was made on. The service refuses it once that has changed. */
export type ReviewedState = {
  readonly expectedRevision: number;
  readonly expectedHash: string;
};

/** On a presumed connection of a partial analysis. */
export async function submitRecognitionReview(
  sessionId: string,
  state: ReviewedState,
  review: ConnectionReview,
): Promise<PartialPdfAnalysis> {
  const path = importPath(sessionId, apiPath`/recognition-review`);
  const write = serverWrite<ReviewedState & ConnectionReview>('POST', path, { ...state, ...review });
  return PartialPdfAnalysis.parse(await sendWrite(write));
}

export async function submitPopReview(
  sessionId: string,
  state: ReviewedState,
  review: PopReview,
): Promise<ImportAnswer> {
  const path = importPath(sessionId, apiPath`/pop-review`);
  const write = serverWrite<ReviewedState & PopReview>('POST', path, { ...state, ...review });
  return ImportAnswer.parse(await sendWrite(write));
}

export function submitReviewAction(sessionId: string, input: ReviewActionInput): Promise<ImportSession> {
  const path = importPath(sessionId, apiPath`/review`);
  return sendForSession(serverWrite<ReviewActionInput>('POST', path, input));
}

export function approveImport(sessionId: string, input: ApprovalInput): Promise<ImportSession> {
  const path = importPath(sessionId, apiPath`/approve`);
  return sendForSession(serverWrite<ApprovalInput>('POST', path, input));
}

async function sendForSession(write: ServerWrite): Promise<ImportSession> {
  return ImportSession.parse(await sendWrite(write));
}

export async function applyImport(sessionId: string, idempotencyKey: string): Promise<ApplyResult> {
  const path = importPath(sessionId, apiPath`/apply`);
  return ApplyResult.parse(await sendWrite(serverWrite<ApplyInput>('POST', path, { idempotencyKey })));
}

export async function cancelImport(sessionId: string): Promise<void> {
  await sendWrite(serverWrite<EmptyInput>('POST', importPath(sessionId, apiPath`/cancel`), {}));
}

export async function deleteImport(sessionId: string): Promise<void> {
  await sendWrite(serverWrite<EmptyInput>('DELETE', importPath(sessionId), {}));
}

export function downloadExcelTemplate(): Promise<void> {
  const path = joinPaths(imports, apiPath`/template/excel`);
  return saveFile(path, 'Duderedi_Reziz_Universal_Excel_Template_v2.xlsx');
}

/** The workbook with the corrections that were made here. */
export function downloadCorrectedExcel(sessionId: string): Promise<void> {
  return saveFile(importPath(sessionId, apiPath`/excel-export`), 'faserkonzept-corrected.xlsx');
}

async function saveFile(path: ApiPath, name: string): Promise<void> {
  const file = await serverClient.fetchFile(path, { isQuiet: true, patienceMs: REQUEST_TIMEOUT_MS });
  await shareOrDownload(file, name, name);
}

/** Also opened by the browser itself, through `buildApiUrl`. */
export function sourcePdfPath(sessionId: string): ApiPath {
  return importPath(sessionId, apiPath`/source-pdf`);
}

export async function fetchSourcePdf(sessionId: string, signal?: AbortSignal): Promise<Uint8Array> {
  const file = await serverClient.fetchFile(sourcePdfPath(sessionId), {
    signal,
    patienceMs: REQUEST_TIMEOUT_MS,
  });
  return new Uint8Array(await file.arrayBuffer());
}
