import { canonicalJson } from '../../core/contracts/canonicalJson.ts';
import type { QueuedOperation, StoredPackage } from '../offlineTypes.ts';
import { findStoredValues, statedValues } from '../packages/findStoredValues.ts';
import { isArchivedCancelled, isArchivedLegacy } from './classifyOperation.ts';
import { findPresentRecord } from './findPresentRecord.ts';
import { findRefusedChains } from './findRefusedChains.ts';
import { operationResourceKey } from './operationResourceKey.ts';

export interface Settled {
  readonly operation: QueuedOperation;
  /** The server says the same by now, or a later entry of the same user has said it anew. */
  readonly by: 'server' | 'later entry';
}

/** One that says of a record how it is. Comments and photos are added to what there is: none of them replaces another. */
interface Write {
  readonly operation: QueuedOperation;
  /** What it writes as things are now. */
  readonly recordId: string;
}

/**
 * Refused operations, and those that wait for one, about which nobody has to decide any more. Whatever isn't certain stays:
 * nothing that somebody recorded may be lost.
 */
export function findSettled(queue: readonly QueuedOperation[], stored: StoredPackage): readonly Settled[] {
  const refused = findRefusedChains(queue);
  const isOpen = (operation: QueuedOperation) =>
    refused.has(operation.wire.operationId) && isUndecided(operation);
  const ofProject = queue.filter(({ wire }) => wire.projectId === stored.project.id);
  const first = ofProject.findIndex(isOpen);
  if (first < 0) return [];
  const writesByResource = new Map<string, Write[]>();
  for (const operation of ofProject.slice(first)) {
    const recordId =
      operation.syncStatus === 'SYNCED' || isOpen(operation)
        ? findPresentRecord(operation, stored)
        : undefined;
    if (recordId === undefined) continue;
    const resource = operationResourceKey({ ...operation.wire, objectId: recordId });
    const writes = writesByResource.get(resource);
    if (writes) writes.push({ operation, recordId });
    else writesByResource.set(resource, [{ operation, recordId }]);
  }
  return [...writesByResource.values()].flatMap((writes) => settleWrites(writes, stored));
}

/** Discarded ones are decided, those parked with their project wait for it, and of some the data is yet to come. */
function isUndecided(operation: QueuedOperation): boolean {
  const { blockedByDeletion, awaitsRenewal } = operation;
  const isArchived = isArchivedCancelled(operation) || isArchivedLegacy(operation);
  return !isArchived && blockedByDeletion === undefined && !awaitsRenewal;
}

/** Takes all writes of one record in local order. The last word comes first: it tells what became of those before it. */
function settleWrites(writes: readonly Write[], stored: StoredPackage): Settled[] {
  const open = writes.filter(({ operation }) => operation.syncStatus !== 'SYNCED');
  // The data that the user saw when he made the first of them. The later ones count on from there.
  const seenVersion = Math.min(...open.map(({ operation }) => operation.wire.baseVersion));
  const saidAnew = new Set<string>();
  const settled: Settled[] = [];
  for (const { operation, recordId } of writes.toReversed()) {
    const { wire, syncStatus } = operation;
    const stated = Object.entries(statedValues(wire));
    const current = findStoredValues(stored, { ...wire, objectId: recordId });
    const isNewer = recordId !== wire.objectId || Number(current?.version) > seenVersion;
    const isHeld = ([name, value]: [string, unknown]) =>
      isNewer && canonicalJson(current?.[name] ?? null) === canonicalJson(value ?? null);
    if (syncStatus === 'SYNCED' || stated.every(isHeld)) {
      for (const [name] of stated) saidAnew.add(name);
      if (syncStatus !== 'SYNCED') settled.push({ operation, by: 'server' });
    } else if (stated.every((entry) => saidAnew.has(entry[0]) || isHeld(entry))) {
      settled.push({ operation, by: 'later entry' });
    }
  }
  return settled;
}
