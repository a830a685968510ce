import type { OperationEffect, QueuedOperation } from '../offlineTypes.ts';
import { mayBeKnown } from './classifyOperation.ts';
import { findRefusedChains } from './findRefusedChains.ts';
import { operationResourceKey } from './operationResourceKey.ts';

interface ShownData {
  readonly projectId: string;
  /** Issue time of the data that the user saw; nothing delivered is missing in it when absent. */
  readonly shownAt?: string;
}

interface NewFieldWrite {
  /** What it writes: its `operationResourceKey`. */
  readonly resource: string;
  /** The version that the user saw. */
  readonly shownVersion: number;
}

export interface FieldOperationPlan {
  readonly dependsOn: readonly string[];
  readonly baseVersion: number;
}

/**
 * Those of the operations touching a record whose change the shown data lacks and that will still reach the server.
 * `find` gives any operation of the queue by its id.
 */
export function selectCandidates(
  { projectId, shownAt }: ShownData,
  touching: readonly QueuedOperation[],
  find: (operationId: string) => QueuedOperation | undefined,
): readonly QueuedOperation[] {
  const shownTime = shownAt === undefined ? Number.POSITIVE_INFINITY : Date.parse(shownAt);
  const refused = findRefusedChains(withAncestors(touching, find));
  return touching.filter(
    ({ wire, syncStatus, serverResult }) =>
      wire.projectId === projectId &&
      wire.operationType !== 'KVZ_READY' &&
      !refused.has(wire.operationId) &&
      (syncStatus !== 'SYNCED' || Date.parse(serverResult?.appliedAt ?? '') > shownTime),
  );
}

/** The operations with all undelivered ones that they wait for, in local order. */
function withAncestors(
  operations: readonly QueuedOperation[],
  find: (operationId: string) => QueuedOperation | undefined,
): QueuedOperation[] {
  const found = new Set(operations);
  // A set is walked in the order of its filling, what is added on the way included.
  for (const { wire, syncStatus } of found) {
    const ancestors = syncStatus === 'SYNCED' ? [] : wire.dependsOn.map(find);
    for (const ancestor of ancestors) if (ancestor) found.add(ancestor);
  }
  return [...found].sort((a, b) => a.localSequence - b.localSequence);
}

/**
 * What a new field write waits for, and the version its record will have when it is the write's turn. The candidates
 * either write the same resource or raise its version with a write of another one.
 */
export function planFieldOperation(
  { resource, shownVersion }: NewFieldWrite,
  candidates: readonly QueuedOperation[],
): FieldOperationPlan {
  const writers = candidates.filter(({ wire }) => operationResourceKey(wire) === resource);
  const raisers = candidates.filter((operation) => effectsOn(resource, operation).length > 0);
  return {
    dependsOn: [...new Set([...writers.slice(-1), ...raisers].map(({ wire }) => wire.operationId))],
    baseVersion: chooseBaseVersion(resource, shownVersion, writers, raisers),
  };
}

/**
 * Whether a write is under way, or was cut off, that may or may not have raised the shown version already. What builds on
 * a write whose own version is uncertain can't tell its own either.
 */
export function isVersionUncertain(resource: string, candidates: readonly QueuedOperation[]): boolean {
  return candidates.some(
    (operation) =>
      operation.shown !== undefined ||
      (effectsOn(resource, operation).length > 0 && !isSurelyMissingInData(operation)),
  );
}

function chooseBaseVersion(
  resource: string,
  shownVersion: number,
  writers: readonly QueuedOperation[],
  raisers: readonly QueuedOperation[],
): number {
  const countedRaisers = raisers.filter(hasRaisedVersion);
  const last = writers.findLast(hasRaisedVersion);
  if (last) {
    // That is what the user sees: the data may already hold what somebody else wrote over it.
    const raisedSince = countedRaisers.filter(({ localSequence }) => localSequence > last.localSequence);
    return (
      last.wire.baseVersion + 1 + sumDeltas(raisedSince.flatMap((raiser) => effectsOn(resource, raiser)))
    );
  }
  const effects = countedRaisers.flatMap((operation) => effectsOn(resource, operation));
  const lowest = Math.min(shownVersion, ...effects.map(({ baseVersion }) => baseVersion));
  // One that was tried may be part of the shown version already.
  const surelyMissing = countedRaisers
    .filter(isSurelyMissingInData)
    .flatMap((operation) => effectsOn(resource, operation));
  return Math.max(lowest + sumDeltas(effects), shownVersion + sumDeltas(surelyMissing));
}

/** The version that its user saw, without what the operations add that it waits for. */
export function findShownVersion({ wire }: QueuedOperation, queue: readonly QueuedOperation[]): number {
  const awaited = queue.filter(({ wire: { operationId } }) => wire.dependsOn.includes(operationId));
  const resource = operationResourceKey(wire);
  return wire.baseVersion - sumDeltas(awaited.flatMap((operation) => effectsOn(resource, operation)));
}

/**
 * The operation on the version that its record has by now: some that counted as refused when it was queued have been
 * applied after all. None when that makes no difference to it, or is settled by what its user saw.
 */
export function countAppliedLate(
  operation: QueuedOperation,
  appliedLate: readonly QueuedOperation[],
): QueuedOperation | undefined {
  const { wire, localSequence } = operation;
  const hasVersion = wire.operationType !== 'COMMENT' && !wire.operationType.startsWith('PHOTO_');
  if (!hasVersion || operation.shown || mayBeKnown(operation)) return undefined;
  const resource = operationResourceKey(wire);
  const missed = appliedLate.filter((late) => late.localSequence < localSequence && hasRaisedVersion(late));
  const writes = missed.filter((late) => operationResourceKey(late.wire) === resource);
  const raise = writes.length + sumDeltas(missed.flatMap((late) => effectsOn(resource, late)));
  if (raise === 0) return undefined;
  return { ...operation, wire: { ...wire, baseVersion: wire.baseVersion + raise } };
}

/** The server raises no version for a state that it had already. */
function hasRaisedVersion({ syncStatus, serverResult }: QueuedOperation): boolean {
  return syncStatus !== 'SYNCED' || serverResult?.resolution !== 'ALREADY_SATISFIED';
}

/** Delivered after the shown data was issued, or never tried: the last failure says nothing about the tries before. */
function isSurelyMissingInData({ syncStatus, retryCount }: QueuedOperation): boolean {
  return syncStatus === 'SYNCED' || (syncStatus === 'PENDING' && retryCount === 0);
}

function effectsOn(resource: string, { effects }: QueuedOperation): OperationEffect[] {
  return effects.filter((effect) => effect.resource === resource);
}

function sumDeltas(effects: readonly OperationEffect[]): number {
  return effects.reduce((sum, { delta }) => sum + delta, 0);
}
