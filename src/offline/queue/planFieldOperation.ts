import type { OperationEffect, QueuedOperation } from '../offlineTypes.ts';
import { findRefusedChains } from './findRefusedChains.ts';
import { listChanged } from './listChanged.ts';
import { operationResourceKey } from './operationResourceKey.ts';

interface ShownData {
  readonly projectId: string;
  /** Issue time of the data that the user saw. If absent, the data is assumed to contain everything delivered. */
  readonly shownAt?: string;
}

interface NewFieldWrite {
  /** The `operationResourceKey` of the record to write. */
  readonly resource: string;
  /** The record's version in the data that the user saw. */
  readonly shownVersion: number;
}

export interface FieldOperationPlan {
  readonly dependsOn: readonly string[];
  readonly baseVersion: number;
}

/**
 * Returns the operations on a record that the data shown doesn't contain yet, except refused ones and those that
 * depend on them. `find` looks up any queued operation by id.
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

/** The operations and everything that the undelivered ones depend on, ordered by `localSequence`. */
function withAncestors(
  operations: readonly QueuedOperation[],
  find: (operationId: string) => QueuedOperation | undefined,
): QueuedOperation[] {
  const found = new Set(operations);
  // Iterating over a set also visits entries that are added during the iteration.
  for (const { wire, syncStatus } of found) {
    const ancestors = syncStatus === 'SYNCED' ? [] : wire.dependsOn.map(find);
    for (const ancestor of ancestors) if (ancestor) found.add(ancestor);
  }
  return [...found].sort((a, b) => a.localSequence - b.localSequence);
}

/**
 * Plans a new field write: its dependencies, and the version that its record will have by the time it is sent. For
 * example, a user who sees version 4 and changes a value twice sends the versions 4 and 5. A candidate either
 * writes the same record, or writes another one and thereby increments this one's version.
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
 * Corrects the base version once all dependencies have been delivered. A dependency that changed nothing on the
 * server hasn't incremented the version; if another user has, the operation must not overwrite that change.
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

/**
 * The version to expect: the lowest known one plus all increments, but at least the last write's version plus the
 * increments since, or `shownVersion` if there is no such write. If it is below `shownVersion`, another user has
 * changed the record, and the server must refuse the new write.
 */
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

/** An operation's increments of the record's version, each with the version that it starts from. */
function listRaises(resource: string, operation: QueuedOperation): OperationEffect[] {
  const { wire, effects } = operation;
  const own = { resource: operationResourceKey(wire), baseVersion: wire.baseVersion, delta: 1 };
  const isKept = hasChangedNothing(operation);
  // If the server already had the marker, the user who set it also incremented the direction's version. A drum may
  // have been set at the cable's other end instead, which doesn't increment it.
  const isDrumAlone = isKept && listChanged(operation).every(([name]) => name === 'cableDrumId');
  return [
    { ...own, delta: isKept ? 0 : 1 },
    ...effects.map((effect) => (isDrumAlone ? { ...effect, delta: 0 } : effect)),
  ].filter((raise) => raise.resource === resource);
}

function hasChangedNothing({ syncStatus, serverResult }: QueuedOperation): boolean {
  return syncStatus === 'SYNCED' && serverResult?.resolution === 'ALREADY_SATISFIED';
}
