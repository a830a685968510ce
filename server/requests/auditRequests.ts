/*
 * Serves the audit of a project to administrators: a summary, an inventory, the findings of one
 * analysis, and batches that are prepared and then worked off step by step. The handlers look up
 * records and leave the work to the audit functions. Batches are kept in `project.auditBatches`,
 * and each batch request answers with a view, from which the client takes what it needs for the
 * next step.
 */
import { AuditBatchInput, AuditStepInput, FINDING_KINDS } from '../../src/core/contracts/projectAudit.ts';
import { findingView, listFindings } from '../audit/findingView.ts';
import { inventoryPage } from '../audit/inventoryView.ts';
import { batchView, prepareBatch, stepBatch } from '../audit/runBatch.ts';
import { summaryView } from '../audit/summaryView.ts';
import { requireResult } from '../documents/analysisProgress.ts';
import { type ProjectCall, projectRequest } from '../http/request.ts';
import { found } from '../Refusal.ts';
import type { AuditBatchRecord } from '../records/documents.ts';
import { matchesSearch } from '../views/matchesSearch.ts';
import { pageOfViews } from '../views/takePage.ts';

const adminOnly = { adminOnly: true } as const;

/** The audit: what a project's documents and records prove, and what they leave open. */
export const auditRequests = [
  projectRequest('GET /project-audit/summary', adminOnly, ({ project }) => summaryView(project)),

  projectRequest('GET /project-audit/inventory', adminOnly, ({ project, query }) =>
    inventoryPage(project, query),
  ),

  projectRequest('GET /project-audit/findings', adminOnly, ({ project, query }) => {
    const run = requireResult(found(project.analyses.get(query.get('jobId') ?? '')));
    // Takes the kind from the known list, so a missing or unknown one is refused instead of giving
    // an empty page.
    const kind = found(FINDING_KINDS.find((known) => known === query.get('kind')));
    const findings = listFindings(run, kind).filter(({ key }) => matchesSearch(query, key));
    return pageOfViews(query, findings, (item) => findingView(run, item));
  }),

  projectRequest('POST /project-audit/batches', adminOnly, ({ project, read, change }) => {
    const input = read(AuditBatchInput);
    // Taken once, so that the batch and its view are made with the same change.
    const preparation = change();
    return batchView(project, prepareBatch(project, preparation, input), preparation);
  }),

  projectRequest('GET /project-audit/batches/:batchId', adminOnly, (call) =>
    batchView(call.project, batchOf(call), call.change()),
  ),

  projectRequest('POST /project-audit/batches/:batchId/step', adminOnly, (call) => {
    const { project, read, change } = call;
    const step = change();
    stepBatch(project, batchOf(call), step, read(AuditStepInput));
    // Looks the batch up again, so the view shows the record that the project holds after the
    // step.
    return batchView(project, batchOf(call), step);
  }),
];

function batchOf({ project, param }: ProjectCall): AuditBatchRecord {
  return found(project.auditBatches.get(param('batchId')));
}
