/*
 * Handles the list, upload, display, cancellation and deletion of imports, and exports the helpers
 * that the other import requests share. An upload is checked and read completely before a record
 * is added, so a refused file leaves nothing behind. Later requests find the record with
 * `importOf`, which also guards the company boundary. Decisions pass through `readDecision`, which
 * compares them with the current state, before `changeImport` records them. The answer is then
 * derived anew from the record by `answerImport`.
 */
import { z } from 'zod';
import { type ImportAnswer, isFullSession, PopReview } from '../../src/core/contracts/projectImports.ts';
import { FileAnswer } from '../http/FileAnswer.ts';
import { request, type SignedInCall } from '../http/request.ts';
import { analysePartly } from '../project-imports/analysePartly.ts';
import { addImport, changeImport, requireOpen, touchImport } from '../project-imports/changeImport.ts';
import { checkPartialPopReview } from '../project-imports/checkPartialReview.ts';
import { checkPdf } from '../project-imports/checkPdf.ts';
import { checkPopDecision } from '../project-imports/checkPopDecision.ts';
import { describeDraft } from '../project-imports/describeDraft.ts';
import { describeSession } from '../project-imports/describeSession.ts';
import { hashFile } from '../project-imports/hashFile.ts';
import { modelOf } from '../project-imports/modelOf.ts';
import { readWorkbook } from '../project-imports/readWorkbook.ts';
import { recognisePdf } from '../project-imports/recognisePdf.ts';
import type { IssueLanguage } from '../project-imports/writeIssue.ts';
import { found, Refusal } from '../Refusal.ts';
import type { ImportRecord } from '../records/projectImports.ts';

const longestWorkbook = 15 * 1024 * 1024;
const longestPdf = 50 * 1024 * 1024;
export const workbookType = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';

/** Imports of whole projects: their list, the upload, and decisions on the POP. */
export const importRequests = [
  request('GET /project-imports', { adminOnly: true }, (call) => {
    const own = [...call.store.records.imports.values()].filter(
      ({ companyId }) => companyId === call.user.companyId,
    );
    // Sorts the array that `filter` made, so the store keeps its order. The times are compared as
    // text, which is right only while all have the same format with the year first.
    own.sort((a, b) => b.createdAt.localeCompare(a.createdAt));
    return { items: own.map((draft) => describeDraft(draft, languageOf(call))) };
  }),

  // Loaded lazily, since the library that writes workbooks is slow to load.
  request('GET /project-imports/template/excel', { adminOnly: true }, async (call) => {
    const { writeTemplate } = await import('../project-imports/writeWorkbook.ts');
    return new FileAnswer(await writeTemplate(languageOf(call)), workbookType);
  }),

  request(
    'POST /project-imports/excel/preview',
    { adminOnly: true, maxBytes: 2 * longestWorkbook },
    async (call) => {
      const { store, user, bytes, headers } = call;
      // An exact comparison: a content type with a parameter, such as a charset, is refused too.
      if (headers['content-type'] !== workbookType) throw new Refusal(415, 'EXCEL_MIME_INVALID');
      // The request accepts up to twice this size, so that a file slightly over the limit gets
      // this specific answer. A workbook of 16 MiB, for example, ends here.
      if (bytes.length > longestWorkbook) throw new Refusal(413, 'FILE_TOO_LARGE');
      // Comes before the workbook is read, so a missing or malformed file name is refused without
      // that work.
      const file = describeFile(call);
      const contents = await readWorkbook(bytes, call.signal);
      const source = { kind: 'EXCEL', ...file, ...contents } as const;
      return answerImport(call, addImport(store.records, user.companyId, call.change(), source));
    },
  ),

  request(
    'POST /project-imports/pdf/preview',
    { adminOnly: true, maxBytes: 2 * longestPdf },
    async (call) => {
      const { store, user, bytes, headers } = call;
      if (headers['content-type'] !== 'application/pdf') throw new Refusal(415, 'PDF_MIME_INVALID');
      if (bytes.length > longestPdf) throw new Refusal(413, 'PDF_FILE_TOO_LARGE');
      const file = describeFile(call);
      await checkPdf(bytes, call.signal);
      // Only the hash is passed on, so recognition depends on the exact bytes. A copy that differs
      // in a single byte has another hash.
      const contents = recognisePdf(file.sha256);
      if (contents === undefined) throw new Refusal(422, 'PDF_NOT_FASERKONZEPT');
      const draft = addImport(store.records, user.companyId, call.change(), { ...file, ...contents });
      // Stored under the id of the import, by which the display and the deletion find the file
      // again. It needs the record first, since that provides the id.
      store.files.write('imports', draft.id, bytes);
      return answerImport(call, draft);
    },
  ),

  request('GET /project-imports/:sessionId', { adminOnly: true }, (call) =>
    answerImport(call, importOf(call)),
  ),

  request('POST /project-imports/:sessionId/pop-review', { adminOnly: true }, (call) => {
    const draft = importOf(call);
    const review = readDecision(call, draft, PopReview, 'INVALID_POP_REVIEW');
    const { source } = draft;
    // The content of the review is judged against what was read from the file. These checks return
    // nothing that is used, so they can refuse only by throwing, and must run before the change is
    // recorded. The copy with `source` tells the compiler that the partial kind is ruled out.
    if (source.kind === 'PARTIAL_PDF') checkPartialPopReview(analysePartly(draft), review);
    else checkPopDecision(modelOf({ ...draft, source }, languageOf(call)), review);
    changeImport(draft, call.change(), { kind: 'POP', review });
    return answerImport(call, draft);
  }),

  request('POST /project-imports/:sessionId/cancel', { adminOnly: true }, (call) => {
    const draft = importOf(call);
    // The client may repeat the request after a lost answer.
    if (draft.status === 'CANCELLED') return {};
    requireOpen(draft);
    draft.status = 'CANCELLED';
    touchImport(draft, call.change());
    return {};
  }),

  request('DELETE /project-imports/:sessionId', { adminOnly: true }, (call) => {
    const { id, status } = importOf(call);
    if (status === 'APPLIED') throw new Refusal(409, 'CANNOT_DELETE_APPLIED_IMPORT');
    call.store.records.imports.delete(id);
    // Also runs for workbooks, whose bytes are never stored, so removing a file that doesn't exist
    // must be harmless.
    call.store.files.remove('imports', id);
    return {};
  }),
];

/** Finds the import that the path names. It must belong to the user's company. */
export function importOf({ store, user, param }: SignedInCall): ImportRecord {
  // An unknown id and an import of another company both end as `found(undefined)`, so the caller
  // can't tell them apart.
  const draft = found(store.records.imports.get(param('sessionId')));
  return found(draft.companyId === user.companyId ? draft : undefined);
}

/**
 * Returns one of two shapes: the partial analysis for a partly read PDF, and the full session for
 * any other source. `isFullSession` tells them apart again.
 */
export function answerImport(call: SignedInCall, draft: ImportRecord): ImportAnswer {
  const { source } = draft;
  if (source.kind === 'PARTIAL_PDF') return analysePartly(draft);
  return describeSession(call.store.records, { ...draft, source }, languageOf(call));
}

/**
 * Loose, so that the fields of the decision itself survive this first reading. A plain object
 * schema would strip them, and the contract would have nothing left to check.
 */
const DecisionState = z.looseObject({ expectedRevision: z.int(), expectedHash: z.string() });

/** Reads a decision on an import. Refuses it if the import has changed since the user saw it. */
export function readDecision<Decision>(
  call: SignedInCall,
  draft: ImportRecord,
  contract: z.ZodType<Decision>,
  code: string,
): Decision {
  requireOpen(draft);
  const { expectedRevision, expectedHash, ...sent } = call.read(DecisionState);
  // Builds the answer that the client would get now and takes the revision and hash from it. If
  // the user saw revision 3 and a colleague has decided since, the current revision differs and
  // the request ends with 409. The two shapes keep these values under different names.
  const answer = answerImport(call, draft);
  const [revision, hash] = isFullSession(answer)
    ? [answer.sourceMetadata.popReviewRevision, answer.normalizedModelHash]
    : [answer.reviewRevision, answer.modelHash];
  if (expectedRevision !== revision || expectedHash !== hash) throw new Refusal(409, 'REVIEW_REVISION_STALE');
  // Checked last, so an outdated screen is reported as outdated even if its decision is malformed
  // too.
  const decision = contract.safeParse(sent);
  if (!decision.success) throw new Refusal(422, code);
  return decision.data;
}

/** The user's language setting, or the browser's language if the setting is automatic. */
export function languageOf({ user, headers }: SignedInCall): IssueLanguage {
  if (user.languageMode !== 'auto') return user.languageMode;
  // Only the start of the header counts: "ru-RU,de" gives Russian, while "de,ru" or no header
  // gives German.
  return headers['accept-language']?.startsWith('ru') ? 'ru' : 'de';
}

function describeFile({ bytes, headers }: SignedInCall) {
  return {
    fileName: readFileName(headers['x-import-filename']),
    sha256: hashFile(bytes),
    byteCount: bytes.length,
  };
}

/**
 * Decodes the percent-encoded name, so "Plan%20S%C3%BCd" becomes "Plan Süd". The limit of 255
 * applies to the decoded and trimmed name. A missing header turns into an empty name and is
 * refused.
 */
function readFileName(header: string | string[] | undefined): string {
  try {
    const name = decodeURIComponent(String(header ?? '')).trim();
    if (name !== '' && name.length <= 255) return name;
  } catch {
    // Malformed names are refused like missing ones below.
  }
  throw new Refusal(400, 'VALIDATION_ERROR');
}
