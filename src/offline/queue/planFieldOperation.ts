import type { OperationEffect, QueuedOperation } from '../offlineTypes.ts';
import { findRefusedChains } from './findRefusedChains.ts';
import { listChanged } from './listChanged.ts';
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

/**
 * The operation as it goes out, now that all it waits for has its answer: an entry that changed nothing at the server has
 * raised no version, and what builds on it mustn't pass on the version that somebody else has raised instead.
 */
export function settleVersion(
  operation: QueuedOperation,
  find: (operationId: string) => QueuedOperation | undefined,
): QueuedOperation {
  const { wire, shownVersion = wire.baseVersion } = operation;
  const waitedFor = wire.dependsOn.flatMap((id) => find(id) ?? []);
  if (waitedFor.length === 0 || waitedFor.length < wire.dependsOn.length) return operation;
  const inOrder = waitedFor.sort((a, b) => a.localSequence - b.localSequence);
  const baseVersion = chooseBaseVersion(operationResourceKey(wire), shownVersion, inOrder);
  return baseVersion === wire.baseVersion ? operation : { ...operation, wire: { ...wire, baseVersion } };
}

/** Counts the changes that are still ahead of the write, from the oldest version that any of them was made on. */
function chooseBaseVersion(
  resource: string,
  shownVersion: number,
  candidates: readonly QueuedOperation[],
): number {
  const bases = candidates.flatMap((operation) => listRaises(resource, operation));
  const version =
    Math.min(shownVersion, ...bases.map(({ baseVersion }) => baseVersion)) + sumRaises(resource, candidates);
  const last = candidates.findLast(({ wire }) => operationResourceKey(wire) === resource);
  if (!last) return Math.max(version, shownVersion);
  const sinceLast = candidates.slice(candidates.indexOf(last));
  return Math.max(version, last.wire.baseVersion + sumRaises(resource, sinceLast));
}

function sumRaises(resource: string, operations: readonly QueuedOperation[]): number {
  const raises = operations.flatMap((operation) => listRaises(resource, operation));
  return raises.reduce((sum, { delta }) => sum + delta, 0);
}

/** By how much an operation raises the version of a record, and from where. */
function listRaises(resource: string, operation: QueuedOperation): OperationEffect[] {
  const { wire, effects } = operation;
  const own = { resource: operationResourceKey(wire), baseVersion: wire.baseVersion, delta: 1 };
  const isKept = hasChangedNothing(operation);
  // Whoever has entered the same reading before has raised the direction with it. A drum may come from the other end.
  const isDrumAlone = isKept && listChanged(operation).every(([name]) => name === 'cableDrumId');
  return [
    { ...own, delta: isKept ? 0 : 1 },
    ...effects.map((effect) => (isDrumAlone ? { ...effect, delta: 0 } : effect)),
  ].filter((raise) => raise.resource === resource);
}

/** The server had the state already. */
function hasChangedNothing({ syncStatus, serverResult }: QueuedOperation): boolean {
  return syncStatus === 'SYNCED' && serverResult?.resolution === 'ALREADY_SATISFIED';
}
