import type { QueuedOperation } from '../offlineTypes.ts';
import { AUTOMATIC_TRIES } from '../queue/classifyOperation.ts';
import { findRefusedChains } from '../queue/findRefusedChains.ts';
import { operationResourceKey } from '../queue/operationResourceKey.ts';
import { isStillAhead } from './isStillAhead.ts';
import { LONGEST_RETRY_WAIT_MS } from './retryState.ts';

const BATCH_SIZE = 25;

export interface BatchTerms {
  readonly now: number;
  /** A person asked: waiting times and given-up operations don't count. */
  readonly force?: boolean;
  /** All when absent. */
  readonly allowedProjects?: ReadonlySet<string>;
  /** Operations that are not in this queue and that the server has applied. */
  readonly appliedIds?: ReadonlySet<string>;
  /** Takes every operation that is not in this queue for applied. */
  readonly areMissingApplied?: boolean;
  /** Operations that this run leaves alone. */
  readonly isLeftOut?: (operation: QueuedOperation) => boolean;
}

/**
 * The operations to send next: of one project, in local order, none before what it depends on. A photo travels alone.
 */
export function selectSyncBatch(
  operations: readonly QueuedOperation[],
  terms: BatchTerms,
): readonly QueuedOperation[] {
  const refused = findRefusedChains(operations);
  const known = new Map(operations.map((operation) => [operation.wire.operationId, operation]));
  const blocked = new Set<string>();
  const taken = new Map<string, QueuedOperation>();
  // Records with an earlier write that may still raise their version.
  const unsettledResources = new Set<string>();

  const isSatisfied = (id: string) => {
    if (blocked.has(id)) return false;
    if (terms.appliedIds?.has(id)) return true;
    const dependency = known.get(id);
    return dependency
      ? dependency.syncStatus === 'SYNCED' || taken.has(id)
      : Boolean(terms.areMissingApplied);
  };

  for (const operation of operations) {
    const { wire, syncStatus, effects } = operation;
    const id = wire.operationId;
    if (syncStatus === 'SYNCED') continue;
    if (refused.has(id)) {
      blocked.add(id);
      continue;
    }
    // A tick that only has to be sent again must come before a later reading that raises its version.
    const waitsForWrite = effects.some(({ resource }) => unsettledResources.has(resource));
    unsettledResources.add(operationResourceKey(wire));
    const isReady = !waitsForWrite && wire.dependsOn.every(isSatisfied);
    if (!isReady || !isDue(operation, terms)) {
      blocked.add(id);
      continue;
    }
    const [first] = taken.values();
    if (first && first.wire.projectId !== wire.projectId) continue;
    if (first && (isPhoto(first) || isPhoto(operation))) break;
    taken.set(id, operation);
    if (isPhoto(operation) || taken.size === BATCH_SIZE) break;
  }
  return [...taken.values()];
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
