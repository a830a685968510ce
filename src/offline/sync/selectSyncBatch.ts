import type { QueuedOperation } from '../offlineTypes.ts';
import { AUTOMATIC_TRIES } from '../queue/classifyOperation.ts';
import { findRefusedChains } from '../queue/findRefusedChains.ts';
import { operationResourceKey } from '../queue/operationResourceKey.ts';
import { settleVersion } from '../queue/planFieldOperation.ts';
import { isStillAhead } from './isStillAhead.ts';
import { LONGEST_RETRY_WAIT_MS } from './retryState.ts';

const BATCH_SIZE = 25;
/** Types of the operations that can complete a cabinet. */
const KVZ_INSTALLATION: ReadonlySet<string> = new Set([
  'KVZ_CHECKLIST',
  'LEGACY_KVZ_CHECKLIST',
  'KVZ_CASSETTES',
]);

export interface BatchTerms {
  readonly now: number;
  /** Whether to ignore retry delays and send given-up operations, as when the user asks for the run. */
  readonly force?: boolean;
  /** All projects if absent. */
  readonly allowedProjects?: ReadonlySet<string>;
  /** Operations that the server has applied, whether or not they are in this queue. */
  readonly appliedIds?: ReadonlySet<string>;
  /** Whether operations that aren't in this queue count as applied. */
  readonly areMissingApplied?: boolean;
  readonly isLeftOut?: (operation: QueuedOperation) => boolean;
}

/**
 * Selects the next operations to send, in their final form: of one project, ordered by `localSequence`, and each
 * only once all its dependencies have been delivered. Photos are sent alone.
 */
export function selectSyncBatch(
  operations: readonly QueuedOperation[],
  terms: BatchTerms,
): readonly QueuedOperation[] {
  const refused = findRefusedChains(operations);
  const known = new Map(operations.map((operation) => [operation.wire.operationId, operation]));
  const find = (id: string) => known.get(id);
  const batch: QueuedOperation[] = [];
  // Records with an earlier undelivered write, which may still increment their version.
  const unsettledResources = new Set<string>();
  // Cabinets with an earlier undelivered entry, which may be the one that completes them.
  const unsettledKvz = new Set<string>();

  // The base version of an operation is only known once its dependencies have been delivered.
  const isSettled = (id: string) => {
    const dependency = find(id);
    if (dependency) return dependency.syncStatus === 'SYNCED';
    return terms.appliedIds?.has(id) || Boolean(terms.areMissingApplied);
  };

  for (const operation of operations) {
    const { wire, syncStatus, effects, splice } = operation;
    if (syncStatus === 'SYNCED' || refused.has(wire.operationId)) continue;
    // Wait for earlier writes of a record whose version this operation increments: they would become stale.
    const waitsForWrite = effects.some(({ resource }) => unsettledResources.has(resource));
    unsettledResources.add(operationResourceKey(wire));
    if (KVZ_INSTALLATION.has(wire.operationType)) unsettledKvz.add(wire.objectId);
    const waitsForKvz =
      wire.operationType.startsWith('SPLICE_') && splice?.kvzIds?.some((id) => unsettledKvz.has(id));
    if (waitsForWrite || waitsForKvz) continue;
    if (!wire.dependsOn.every(isSettled) || !isDue(operation, terms)) continue;
    const [first] = batch;
    if (first && first.wire.projectId !== wire.projectId) continue;
    if (first && (isPhoto(first) || isPhoto(operation))) break;
    // The server already has this operation, so it must be resent unchanged.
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
