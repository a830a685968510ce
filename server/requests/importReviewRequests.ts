/*
 * Records a user's decisions on what was read from a PDF, and returns the stored PDF. Completely
 * read plans go through `PlanReview` and partly read ones through the recognition review, and each
 * request answers 404 for any other source. Both compare the client's revision and hash with the
 * current state, then judge the decision, and call `changeImport` only at the end, so a refusal
 * leaves the record as it was.
 */
import { ConnectionReview, ReviewActionInput } from '../../src/core/contracts/projectImports.ts';
import { FileAnswer } from '../http/FileAnswer.ts';
import { request } from '../http/request.ts';
import { analysePartly } from '../project-imports/analysePartly.ts';
import { changeImport, requireOpen } from '../project-imports/changeImport.ts';
import { checkConnectionReview } from '../project-imports/checkPartialReview.ts';
import { hashModel } from '../project-imports/describeSession.ts';
import { modelOf } from '../project-imports/modelOf.ts';
import { PlanReview } from '../project-imports/PlanReview.ts';
import { Refusal } from '../Refusal.ts';
import { answerImport, importOf, languageOf, readDecision } from './importRequests.ts';

/** The review of what was read from a PDF, completely or partly, and the PDF itself. */
export const importReviewRequests = [
  request('POST /project-imports/:sessionId/review', { adminOnly: true }, (call) => {
    const draft = importOf(call);
    const { source, changes } = draft;
    if (source.kind !== 'PDF') throw new Refusal(404, 'NOT_FOUND');
    const { expectedReviewRevision, expectedModelHash, action } = call.read(ReviewActionInput);
    requireOpen(draft);
    // The state of the review isn't stored but rebuilt from the changes recorded so far, including
    // the revision that the client must have seen.
    const review = new PlanReview(changes);
    const hash = hashModel(modelOf({ ...draft, source }, languageOf(call)));
    if (expectedReviewRevision !== review.revision || expectedModelHash !== hash) {
      throw new Refusal(409, 'REVIEW_REVISION_STALE');
    }
    // Throws if the decision isn't possible, for example for a group that still has conflicts, so
    // it must run before the change is recorded.
    review.decide(action);
    changeImport(draft, call.change(), { kind: 'REVIEW', action });
    return answerImport(call, draft);
  }),

  request('GET /project-imports/:sessionId/source-pdf', { adminOnly: true }, (call) => {
    const { id, source } = importOf(call);
    // Workbooks are never stored, so they get the same 404 as a PDF whose file is gone.
    const bytes = source.kind === 'EXCEL' ? undefined : call.store.files.read('imports', id);
    if (bytes === undefined) throw new Refusal(404, 'SOURCE_PDF_NOT_FOUND');
    // The encoded form of the file name keeps characters beyond ASCII intact: "Süd.pdf" is sent as
    // "S%C3%BCd.pdf".
    return new FileAnswer(bytes, 'application/pdf', {
      'Content-Disposition': `inline; filename*=UTF-8''${encodeURIComponent(source.fileName)}`,
      'X-Content-Type-Options': 'nosniff',
      'Cache-Control': 'no-store',
    });
  }),

  request('POST /project-imports/:sessionId/recognition-review', { adminOnly: true }, (call) => {
    const draft = importOf(call);
    if (draft.source.kind !== 'PARTIAL_PDF') throw new Refusal(404, 'NOT_FOUND');
    const review = readDecision(call, draft, ConnectionReview, 'VALIDATION_ERROR');
    checkConnectionReview(analysePartly(draft), review);
    changeImport(draft, call.change(), { kind: 'CONNECTION', review });
    return analysePartly(draft);
  }),
];
