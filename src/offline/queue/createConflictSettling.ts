import { isOfflineError } from '../offlineError.ts';
import type { FieldOperationRequest, StoredPackage, VaultSession } from '../offlineTypes.ts';
import { findCableOfEnd } from '../packages/findStoredValues.ts';
import { listMarkerEffects } from '../packages/listMarkerEffects.ts';
import { snapshotIssuedAt } from '../packages/snapshotIssuedAt.ts';
import type { RecordShelf } from '../vault/createRecordShelf.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import { storeUnlessFull } from '../vault/storeUnlessFull.ts';
import { classifyOperation } from './classifyOperation.ts';
import type { FieldWrites } from './createFieldWrites.ts';
import { changeAsJudged, type OperationQueue } from './createOperationQueue.ts';
import { findRefusedChains } from './findRefusedChains.ts';
import { judgeRefused, type Verdict } from './judgeRefused.ts';
import { lastSequenceOf } from './lastSequenceOf.ts';

interface Surroundings {
  readonly access: VaultAccess;
  readonly queue: OperationQueue;
  readonly packages: RecordShelf<StoredPackage>;
  readonly fieldWrites: FieldWrites;
}

/**
 * Does with refused operations, and with those that wait for one, what `judgeRefused` says of them by the stored packages.
 * True when something can be delivered by that. Only a run between two deliveries knows that no answer is on its way.
 */
export type SettleConflicts = (session: VaultSession, isBetweenDeliveries?: boolean) => Promise<boolean>;

export function createConflictSettling(surroundings: Surroundings): SettleConflicts {
  const { access, queue, packages, fieldWrites } = surroundings;

  async function settleProject(
    session: VaultSession,
    stored: StoredPackage,
    isDelivering: boolean,
  ): Promise<boolean> {
    const operations = await queue.list(session);
    const verdicts = judgeRefused(operations, stored, isDelivering);
    const changes = verdicts.filter(({ sendable }) => !sendable).map(changeAsJudged);
    let hasEnded = false;
    await storeUnlessFull(async () => {
      hasEnded = (await queue.change(session, changes, { isRepeatable: true })).size > 0;
    });
    let decidedAt = lastSequenceOf(operations);
    let isAnySent = false;
    for (const verdict of verdicts) {
      if (!verdict.sendable) continue;
      access.assertVaultKey(session);
      const request = requestAnew(verdict, verdict.sendable, stored, decidedAt);
      const queued = await fieldWrites.queueFieldOperation(request).catch(leaveAsItIs);
      if (queued) decidedAt = queued.localSequence;
      isAnySent ||= queued !== undefined;
    }
    // What has waited for an ended one can be judged now, and what its user has spoken about meanwhile.
    const isDue = hasEnded || lastSequenceOf(await queue.list(session)) > decidedAt;
    return (isDue && (await settleProject(session, stored, isDelivering))) || isAnySent;
  }

  return async (session, isBetweenDeliveries = false) => {
    const operations = await queue.list(session);
    const refused = findRefusedChains(operations);
    const unsettled = operations.filter(
      (operation) => refused.has(operation.wire.operationId) && !classifyOperation(operation).isArchived,
    );
    let isAnySent = false;
    for (const projectId of new Set(unsettled.map(({ wire }) => wire.projectId))) {
      const stored = (await packages.read(session, projectId))?.value;
      if (!stored || stored.deleted || stored.revoked) continue;
      isAnySent = (await settleProject(session, stored, !isBetweenDeliveries)) || isAnySent;
    }
    return isAnySent;
  };
}

/** The same on the record as it is now, and with nothing but what is missing there. */
function requestAnew(
  { operation, patch }: Verdict,
  { values, baseVersion, seen }: NonNullable<Verdict['sendable']>,
  stored: StoredPackage,
  decidedAt: number,
): FieldOperationRequest {
  const { projectId, objectId, objectType, operationType, payload, plan } = operation.wire;
  const cable = operationType === 'CABLE_MARKER' ? findCableOfEnd(stored, objectId) : undefined;
  const end = cable?.ends.find(({ id }) => id === objectId);
  return {
    replaced: { operation, patch, decidedAt, seen },
    projectId,
    objectId,
    objectType,
    operationType,
    payload: end ? values : payload,
    baseVersion,
    snapshotAt: snapshotIssuedAt(stored, { objectId }),
    effects: end ? listMarkerEffects(end) : operation.effects,
    ...(plan && { plan }),
  };
}

/** A full device loses nothing: the entry stays where it is. */
function leaveAsItIs(failure: unknown): undefined {
  if (isOfflineError(failure, 'OFFLINE_QUOTA') || isOfflineError(failure, 'OFFLINE_QUEUE_FULL')) return;
  throw failure;
}
