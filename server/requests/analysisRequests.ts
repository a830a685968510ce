/*
 * Handles the admin's requests for analyses: listing, starting, cancelling and completing runs,
 * and reading or correcting the entries, evidence and edges that they found. The handlers look up
 * the document or run within the call's project, leave changes to the functions of
 * changeAnalysis.ts and turn the outcome into a view. Answers that show a run go through viewOf,
 * because its view depends on the store's tick as well as on the record.
 */
import { VersionInput } from '../../src/core/contracts/fields.ts';
import { AnalysisInput, EntryMergeInput, ProposedEdgeInput } from '../../src/core/contracts/recognition.ts';
import {
  cancelAnalysis,
  completeAnalysis,
  mergeEntries,
  startAnalysis,
  updateEdge,
} from '../changes/changeAnalysis.ts';
import { requireResult } from '../documents/analysisProgress.ts';
import { analysisView, edgeView, entriesOf } from '../documents/analysisView.ts';
import { type ProjectCall, projectRequest } from '../http/request.ts';
import { found } from '../Refusal.ts';
import type { AnalysisRecord } from '../records/documents.ts';
import { entryView } from '../views/entryView.ts';
import { pageOfViews, takePage } from '../views/takePage.ts';
import { documentOf } from './documentRequests.ts';
import { isWanted } from './entryRequests.ts';

const adminOnly = { adminOnly: true } as const;

/** Analyses, which read a document into its import draft. */
export const analysisRequests = [
  projectRequest('GET /documents/:documentId/analyses', adminOnly, (call) => {
    const { id } = documentOf(call);
    // A Map keeps the order of insertion, so the reversed list starts with the run added last.
    // Spreading and filtering make a new array, which can be reversed without touching the
    // project's records.
    const runs = [...call.project.analyses.values()].filter(({ documentId }) => documentId === id);
    return pageOfViews(call.query, runs.reverse(), (run) => viewOf(call, run));
  }),

  projectRequest('POST /documents/:documentId/analyses', adminOnly, (call) => {
    const { store, testControls, project, read, change } = call;
    const input = read(AnalysisInput);
    // Turns null into undefined, so that a default for this parameter applies unless a test has
    // set a time.
    const duration = testControls.analysisTime ?? undefined;
    return viewOf(call, startAnalysis(store, project, documentOf(call), change(), input, duration));
  }),

  projectRequest('GET /analyses/:analysisId', adminOnly, (call) => viewOf(call, analysisOf(call))),

  projectRequest('POST /analyses/:analysisId/cancel', adminOnly, (call) => {
    const run = analysisOf(call);
    // Changes the record in place, so the same run is viewed afterwards. The view can still show
    // QUEUED with cancelRequested set, because the run ends only later.
    cancelAnalysis(run, call.change());
    return viewOf(call, run);
  }),

  projectRequest('POST /analyses/:analysisId/complete', adminOnly, (call) => {
    const { project, read, change } = call;
    const run = analysisOf(call);
    completeAnalysis(project, run, change(), read(VersionInput).version);
    return viewOf(call, run);
  }),

  projectRequest('GET /analyses/:analysisId/entries', adminOnly, (call) => {
    const { project, query } = call;
    // An empty parameter counts as absent here, so "?category=" does not filter by category.
    const category = query.get('category') || null;
    // An entry without a recognition counts as REVIEW, so it is listed under that category and not
    // lost from all of them.
    const entries = entriesOf(project, analysisOf(call)).filter(
      (entry) =>
        isWanted(query, entry) &&
        (category === null || (entry.recognition?.category ?? 'REVIEW') === category),
    );
    return pageOfViews(query, entries, (entry) => entryView(project, entry));
  }),

  projectRequest('GET /analyses/:analysisId/evidence', adminOnly, (call) => {
    // Without this parameter, the evidence of the whole run is returned.
    const entryId = call.query.get('entryId');
    return takePage(
      call.query,
      analysisOf(call).evidence.filter((piece) => entryId === null || piece.entryId === entryId),
    );
  }),

  projectRequest('GET /analyses/:analysisId/edges', adminOnly, (call) =>
    pageOfViews(call.query, analysisOf(call).edges, (edge) => edgeView(call.project, edge)),
  ),

  projectRequest('PATCH /analyses/:analysisId/edges/:edgeId', adminOnly, (call) => {
    const { project, param, read, change } = call;
    const run = analysisOf(call);
    return edgeView(project, updateEdge(project, run, param('edgeId'), change(), read(ProposedEdgeInput)));
  }),

  projectRequest('POST /analyses/:analysisId/merge', adminOnly, (call) => {
    const { project, read, change } = call;
    // Passes the run through requireResult before the merge, which the edge requests do not do.
    const run = requireResult(analysisOf(call));
    return entryView(project, mergeEntries(project, run, change(), read(EntryMergeInput)));
  }),
];

/**
 * Searches only the project of the call, so the id of another project's run is not found.
 */
export function analysisOf({ project, param }: ProjectCall): AnalysisRecord {
  return found(project.analyses.get(param('analysisId')));
}

function viewOf({ store, project }: ProjectCall, run: AnalysisRecord) {
  return analysisView(project, run, store.tick());
}
