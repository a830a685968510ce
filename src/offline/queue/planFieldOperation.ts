import type { OperationEffect, QueuedOperation } from '../offlineTypes.ts';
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
  const raisers = candidates.filter((operation) => !writers.includes(operation));
  return {
    dependsOn: [...writers.slice(-1), ...raisers].map(({ wire }) => wire.operationId),
    baseVersion: chooseBaseVersion(resource, shownVersion, candidates),
  };
}

/** Counts the changes that are still ahead of the write, from the oldest version that any of them was made on. */
function chooseBaseVersion(
  resource: string,
  shownVersion: number,
  candidates: readonly QueuedOperation[],
): number {
  // The server raises no version for a state that it had already.
  const counted = candidates.filter(
    ({ syncStatus, serverResult }) =>
      syncStatus !== 'SYNCED' || serverResult?.resolution !== 'ALREADY_SATISFIED',
  );
  const bases = counted.flatMap((operation) => listRaises(resource, operation));
  const version =
    Math.min(shownVersion, ...bases.map(({ baseVersion }) => baseVersion)) + sumRaises(resource, counted);
  const last = counted.findLast(({ wire }) => operationResourceKey(wire) === resource);
  if (!last) return Math.max(version, shownVersion);
  const sinceLast = counted.slice(counted.indexOf(last));
  return Math.max(version, last.wire.baseVersion + sumRaises(resource, sinceLast));
}

/** By how much the operations raise the version of a record. */
export function sumRaises(resource: string, operations: readonly QueuedOperation[]): number {
  const raises = operations.flatMap((operation) => listRaises(resource, operation));
  return raises.reduce((sum, { delta }) => sum + delta, 0);
}

function listRaises(resource: string, { wire, effects }: QueuedOperation): OperationEffect[] {
  const own = { resource: operationResourceKey(wire), baseVersion: wire.baseVersion, delta: 1 };
  return [own, ...effects].filter((raise) => raise.resource === resource);
}
