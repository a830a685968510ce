/*
 * Runs an audit batch that creates splice proposals owner by owner. Preparing a batch fixes its
 * list of owners and previews the first; each step then writes what was previewed, moves the
 * cursor and previews the next. The token of the latest preview is kept in the batch, so a step is
 * refused if the project has changed in a way that alters the result. The caller has to send back
 * the checkpoint it was shown.
 */
import type { AuditBatch, AuditBatchInput, AuditStepInput } from '../../src/core/contracts/projectAudit.ts';
import type { Change } from '../Change.ts';
import { applyPreviewed, previewOnCopy } from '../changes/previewOnCopy.ts';
import { listSuggestions } from '../document-imports/listSuggestions.ts';
import { proposeSplices } from '../document-imports/proposeSplices.ts';
import { found, Refusal } from '../Refusal.ts';
import type { AuditBatchRecord } from '../records/documents.ts';
import type { PlanOwner } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { listOwners } from './listOwners.ts';

/** Collects the Muffen and POPs for which an import has suggestions or diagnostics. Creates no proposals yet. */
export function prepareBatch(
  project: ProjectRecord,
  change: Change,
  { applicationId, scope, reason }: AuditBatchInput,
): AuditBatchRecord {
  const application = found(project.importApplications.get(applicationId));
  const owners = listOwners(project, scope).filter((owner) => {
    const { suggestions, diagnostics } = listSuggestions(project, application, owner);
    return suggestions.length + diagnostics.length > 0;
  });
  const batch: AuditBatchRecord = {
    ...{ id: change.newId(), applicationId, reason, owners },
    ...{ status: 'READY', cursor: 0, created: 0, reused: 0, nextToken: null },
  };
  // Needs the finished record, because the preview reads its status, cursor and owners. A batch
  // without owners becomes COMPLETED right here.
  lookAhead(project, batch, change);
  project.auditBatches.set(batch.id, batch);
  return batch;
}

/** Creates the previewed proposals for the next owner. Skips an owner whose plan needs a new revision first. */
export function stepBatch(
  project: ProjectRecord,
  batch: AuditBatchRecord,
  change: Change,
  { checkpoint, action }: AuditStepInput,
): void {
  // The checkpoint contains the cursor, so sending the same step twice fails the second time
  // instead of processing the following owner unseen.
  if (batch.status !== 'READY' || checkpoint !== checkpointOf(batch)) throw new Refusal(409, 'STALE_WRITE');
  if (action === 'CANCEL') {
    batch.status = 'CANCELLED';
    return;
  }
  const { applicationId, owners, cursor, nextToken, reason } = batch;
  const owner = found(owners[cursor]);
  // The preview is made again now and compared before anything is written, so a refused step
  // leaves the batch as it was.
  const preview = previewNext(project, batch, change);
  if (preview?.token !== nextToken) throw new Refusal(409, 'STALE_WRITE');
  if (!preview?.requiresRevision) {
    const write = proposeSplices(owner, applicationId, change, reason);
    const { created, reused } = applyPreviewed(project, askedOf(owner, batch), found(nextToken), write);
    batch.created += created;
    batch.reused += reused;
  }
  // The cursor also moves past a skipped owner, or the batch could never get beyond it. It must
  // move before lookAhead, which previews the owner at the cursor.
  batch.cursor += 1;
  lookAhead(project, batch, change);
}

/** The progress of a batch. `stale` means that the next step would no longer do what was previewed. */
export function batchView(project: ProjectRecord, batch: AuditBatchRecord, change: Change): AuditBatch {
  const { id: batchId, status, cursor, owners, created, reused, nextToken } = batch;
  const next = previewNext(project, batch, change);
  const owner = owners[cursor];
  // Without a next owner the preview is undefined and becomes null, to match the stored token.
  // Finished and cancelled batches are never stale.
  return {
    ...{ batchId, status, cursor, total: owners.length, created, reused },
    stale: status === 'READY' && (next?.token ?? null) !== nextToken,
    checkpoint: checkpointOf(batch),
    next:
      owner && next
        ? {
            ...{ ownerType: owner.ownerKind, ownerId: owner.ownerId },
            candidates: next.candidates.length,
            review: next.candidates.filter(({ category }) => category !== 'PROPOSED').length,
            unresolved: next.diagnostics.length,
            requiresRevision: next.requiresRevision,
          }
        : null,
  };
}

function lookAhead(project: ProjectRecord, batch: AuditBatchRecord, change: Change): void {
  batch.nextToken = previewNext(project, batch, change)?.token ?? null;
  // With three owners, the cursor goes 0, 1, 2 and the batch is completed at 3, where no owner is
  // left to preview.
  if (batch.cursor === batch.owners.length) batch.status = 'COMPLETED';
}

function previewNext(project: ProjectRecord, batch: AuditBatchRecord, change: Change) {
  const owner = batch.owners[batch.cursor];
  if (owner === undefined || batch.status !== 'READY') return undefined;
  return previewOnCopy(project, askedOf(owner, batch), proposeSplices(owner, batch.applicationId, change));
}

/**
 * Both the preview and the write must name the same inputs, so they share this list.
 */
function askedOf({ ownerId }: PlanOwner, { applicationId }: AuditBatchRecord) {
  return [ownerId, applicationId];
}

function checkpointOf({ id, cursor }: AuditBatchRecord): string {
  return `${id} ${cursor}`;
}
