import type { SnapshotData } from '../../../core/contracts/offlinePackage.ts';
import type { WorkAssignment, WorkObject } from '../../../core/contracts/work.ts';
import type { QueuedOperation } from '../../../offline/offlineTypes.ts';
import { isArchivedCancelled } from '../../../offline/queue/classifyOperation.ts';

/** In display order. */
export const popSpliceStates = ['completed', 'started', 'waiting', 'pending', 'blocked', 'conflict'] as const;
export type PopSpliceState = (typeof popSpliceStates)[number];

/** One splice of a POP, with its state on the server and on this device. */
export interface PopSpliceRow {
  readonly id: string;
  readonly raw: WorkAssignment;
  readonly evs: number | undefined;
  readonly cassette: number | undefined;
  readonly position: string | undefined;
  /** Whether EVS, cassette and position name an existing place. */
  readonly mapped: boolean;
  readonly state: PopSpliceState;
  /** The error code that says why the splice can't be made, or why its delivery failed. */
  readonly reason: string | undefined;
  /** Whether the splice is done according to the server. */
  readonly confirmed: boolean;
  readonly queued: boolean;
  /** The pending operation that marks the splice as done, or else the one that marks it as started. */
  readonly waitingOperationId: string | undefined;
  readonly refusedOperationId: string | undefined;
  readonly canStart: boolean;
  readonly canComplete: boolean;
}

export interface PopSpliceRows {
  readonly rows: readonly PopSpliceRow[];
  /** The numbers of the EVS that the approved plan uses, in ascending order. */
  readonly evs: readonly number[];
  readonly required: number;
  readonly completed: number;
  readonly counts: Readonly<Record<PopSpliceState, number>>;
}

interface RowContext {
  readonly isPlanReady: boolean;
  readonly planNeedsReview: boolean;
  readonly isDuplicate: (assignment: WorkAssignment) => boolean;
  readonly operationsOf: (assignmentId: string) => readonly QueuedOperation[];
}

/**
 * Returns the state of each splice of a POP, and which steps a crew may record. Expects the queued operations that
 * the package doesn't include yet, and refused ones.
 */
export function buildPopSpliceRows(
  { assignments = [], planNeedsReview = false }: Pick<WorkObject, 'assignments' | 'planNeedsReview'>,
  { fieldPlan }: Pick<SnapshotData, 'fieldPlan'>,
  operations: readonly QueuedOperation[] = [],
): PopSpliceRows {
  const context = {
    isPlanReady: fieldPlan != null && !planNeedsReview,
    planNeedsReview,
    isDuplicate: findDuplicates(assignments),
    operationsOf: findSpliceOperations(operations),
  };
  const rowsById = new Map(assignments.map((raw) => [raw.id, buildRow(raw, context)]));
  const rows = [...rowsById.values()];
  const offered = rows.filter(({ mapped, raw }) => fieldPlan != null && mapped && raw.offline?.plan);
  return {
    rows,
    evs: [...new Set(offered.flatMap(({ evs }) => evs ?? []))].sort((a, b) => a - b),
    required: rows.length,
    completed: rows.filter(({ confirmed }) => confirmed).length,
    counts: countStates(rows),
  };
}

function buildRow(raw: WorkAssignment, context: RowContext): PopSpliceRow {
  const { id, progress, blocked, offline } = raw;
  const mapped = isMapped(raw);
  const isDuplicate = context.isDuplicate(raw);
  const operations = context.operationsOf(id);
  const failed = operations.find(({ syncStatus }) => syncStatus === 'CONFLICT' || syncStatus === 'REJECTED');
  const open = operations.filter(isOpen);
  const isOfType = (type: string) => (operation: QueuedOperation) => operation.wire.operationType === type;
  // A delivered step counts as the server's state, even if the package is older.
  const taken = operations.filter(({ syncStatus }) => syncStatus === 'SYNCED');
  const confirmed = progress.completed || taken.some(isOfType('SPLICE_COMPLETE'));
  const isStarted = progress.startedAt != null || taken.some(isOfType('SPLICE_START'));
  const queued = open.length > 0;
  const completion = open.find(isOfType('SPLICE_COMPLETE'));

  const hindrance =
    ((isDuplicate || !mapped) && 'INVALID_TUBE_MAPPING') ||
    (context.planNeedsReview && 'OFFLINE_PLAN_CHANGED') ||
    blocked;
  const reason = (failed ? failed.lastError : hindrance) || undefined;
  const isExecutable = context.isPlanReady && offline?.plan != null;
  const isInConflict = failed !== undefined || isDuplicate;
  const isAllowed = isExecutable && mapped && !reason && !confirmed && !isInConflict;
  return {
    id,
    raw,
    evs: raw.evs ?? undefined,
    cassette: raw.cassette ?? undefined,
    position: raw.position ?? undefined,
    mapped,
    state: chooseState({ isInConflict, confirmed, isBlocked: !isExecutable || !!reason, queued, isStarted }),
    reason,
    confirmed,
    queued,
    waitingOperationId: (completion ?? open[0])?.wire.operationId,
    refusedOperationId: failed?.wire.operationId,
    canStart: isAllowed && !isStarted && !queued,
    canComplete: isAllowed && !completion,
  };
}

interface Judged {
  readonly isInConflict: boolean;
  readonly confirmed: boolean;
  readonly isBlocked: boolean;
  readonly queued: boolean;
  readonly isStarted: boolean;
}

function chooseState({ isInConflict, confirmed, isBlocked, queued, isStarted }: Judged): PopSpliceState {
  if (isInConflict) return 'conflict';
  if (confirmed) return 'completed';
  if (isBlocked) return 'blocked';
  if (queued) return 'pending';
  return isStarted ? 'started' : 'waiting';
}

/** Whether the operation still has to be delivered. */
function isOpen({ syncStatus }: QueuedOperation): boolean {
  return syncStatus === 'PENDING' || syncStatus === 'SYNCING' || syncStatus === 'RETRYABLE_ERROR';
}

function isMapped({ evs, cassette, position }: WorkAssignment): boolean {
  const isEvs = Number.isInteger(evs) && Number(evs) > 0;
  return isEvs && [1, 2, 3].includes(cassette ?? 0) && ['A', 'B'].includes(position ?? '');
}

/**
 * Returns a function that finds out whether a splice shares its position or id with another one. A valid plan
 * contains no such splices.
 */
function findDuplicates(assignments: readonly WorkAssignment[]) {
  const counts = new Map<string, number>();
  const keysOf = (assignment: WorkAssignment) => {
    const { id, evs, cassette, position } = assignment;
    return isMapped(assignment) ? [id, `${evs}/${cassette}/${position}`] : [id];
  };
  for (const key of assignments.flatMap(keysOf)) counts.set(key, (counts.get(key) ?? 0) + 1);
  return (assignment: WorkAssignment) => keysOf(assignment).some((key) => Number(counts.get(key)) > 1);
}

function findSpliceOperations(operations: readonly QueuedOperation[]) {
  const byAssignment = new Map<string, QueuedOperation[]>();
  for (const operation of operations) {
    const { operationType, objectId } = operation.wire;
    if (!operationType.startsWith('SPLICE_') || isArchivedCancelled(operation)) continue;
    const found = byAssignment.get(objectId);
    if (found) found.push(operation);
    else byAssignment.set(objectId, [operation]);
  }
  return (assignmentId: string) => byAssignment.get(assignmentId) ?? [];
}

function countStates(rows: readonly PopSpliceRow[]): Record<PopSpliceState, number> {
  const counts = { completed: 0, started: 0, waiting: 0, pending: 0, blocked: 0, conflict: 0 };
  for (const { state } of rows) counts[state] += 1;
  return counts;
}
