import type { WorkPackage } from '../../core/contracts/offlinePackage.ts';
import type { QueuedOperation } from '../offlineTypes.ts';
import { findObjectsOf } from '../packages/findObjectsOf.ts';
import { classifyOperation } from '../queue/classifyOperation.ts';

/** For each object id, the first queued operation that needs attention. */
export function findAttention(
  workPackage: WorkPackage,
  operations: readonly QueuedOperation[],
): ReadonlyMap<string, QueuedOperation> {
  const firstByObject = new Map<string, QueuedOperation>();
  for (const operation of operations) {
    const { wire, splice } = operation;
    const isOfPackage = wire.projectId === workPackage.project.id && wire.userId === workPackage.user.id;
    if (!isOfPackage || !classifyOperation(operation).requiresAttention) continue;
    // The package no longer contains a splice whose plan was replaced, but the operation knows its object.
    for (const objectId of [...findObjectsOf(workPackage, wire), splice?.objectId]) {
      if (objectId && !firstByObject.has(objectId)) firstByObject.set(objectId, operation);
    }
  }
  return firstByObject;
}
