import type { QueuedOperation } from '../offlineTypes.ts';
import { AUTOMATIC_TRIES } from '../queue/classifyOperation.ts';
import { findRefusedChains } from '../queue/findRefusedChains.ts';
import { operationResourceKey } from '../queue/operationResourceKey.ts';
import { settleVersion } from '../queue/planFieldOperation.ts';
import { isStillAhead } from './isStillAhead.ts';
import { LONGEST_RETRY_WAIT_MS } from './retryState.ts';

const BATCH_SIZE = 25;

export interface BatchTerms {
  readonly now: number;
  /** A person asked: waiting times and given-up operations don't count. */
  readonly force?: boolean;
  /** All when absent. */
  readonly allowedProjects?: ReadonlySet<string>;
  /** Operations that the server has applied, whether they are in this queue or not. */
  readonly appliedIds?: ReadonlySet<string>;
  /** Takes every operation that is not in this queue for applied. */
  readonly areMissingApplied?: boolean;
  /** Operations that this run leaves alone. */
  readonly isLeftOut?: (operation: QueuedOperation) => boolean;
}

/**
 * The operations to send next, as they go out: of one project, in local order, each once all that it waits for has its
 * answer. A photo travels alone.
 */
export function selectSyncBatch(
  operations: readonly QueuedOperation[],
  terms: BatchTerms,
): readonly QueuedOperation[] {
  const refused = findRefusedChains(operations);
  const known = new Map(operations.map((operation) => [operation.wire.operationId, operation]));
  const find = (id: string) => known.get(id);
  const batch: QueuedOperation[] = [];
  // Records with an earlier write that may still raise their version.
  const unsettledResources = new Set<string>();

  // Only the answer to the one before tells on which version the next one builds.
  const isSettled = (id: string) => {
    const dependency = find(id);
    if (dependency) return dependency.syncStatus === 'SYNCED';
    return terms.appliedIds?.has(id) || Boolean(terms.areMissingApplied);
  };

  for (const operation of operations) {
    const { wire, syncStatus, effects } = operation;
    if (syncStatus === 'SYNCED' || refused.has(wire.operationId)) continue;
    // A tick that only has to be sent again must come before a later reading that raises its version.
    const waitsForWrite = effects.some(({ resource }) => unsettledResources.has(resource));
    unsettledResources.add(operationResourceKey(wire));
    if (waitsForWrite || !wire.dependsOn.every(isSettled) || !isDue(operation, terms)) continue;
    const [first] = batch;
    if (first && first.wire.projectId !== wire.projectId) continue;
    if (first && (isPhoto(first) || isPhoto(operation))) break;
    // What the server has already must come again as it was.
    batch.push(terms.appliedIds?.has(wire.operationId) ? operation : settleVersion(operation, find));
    if (isPhoto(operation) || batch.length === BATCH_SIZE) break;
  }
  return batch;
}

export function isPhoto({ wire }: Pick<QueuedOperation, 'wire'>): boolean {
  return wire.operationType.startsWith('PHOTO_');
}

function isDue(operation: QueuedOperation, { now, force, allowedProjects, isLeftOut }: BatchTerms): boolean {
  const { wire, retryCount, nextRetryAt } = operation;
  if (allowedProjects && !allowedProjects.has(wire.projectId)) return false;
  if (isLeftOut?.(operation)) return false;
  if (force) return true;
  const isWaiting = isStillAhead(nextRetryAt, now, LONGEST_RETRY_WAIT_MS);
  return wire.operationType !== 'KVZ_READY' && retryCount < AUTOMATIC_TRIES && !isWaiting;
}
