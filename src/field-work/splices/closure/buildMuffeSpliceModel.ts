import type { PackageCable, SnapshotData } from '../../../core/contracts/offlinePackage.ts';
import type { WorkAssignment, WorkObject } from '../../../core/contracts/work.ts';
import { cleanLabel } from '../../../core/display/cleanLabel.ts';
import { naturalCompare } from '../../../core/display/naturalCompare.ts';
import type { LatestFieldOperation } from '../../object/findLatestIn.ts';
import { describeSpliceCable } from './describeSpliceCable.ts';
import { groupBy } from './groupBy.ts';
import { groupDestinationCards } from './groupDestinationCards.ts';
import type {
  DestinationCard,
  MuffeSpliceModel,
  OutgoingGroup,
  PlanStatus,
  ReserveGroup,
  SourceGroup,
  SpliceCable,
  SpliceRow,
  SpliceSummary,
} from './MuffeSpliceModel.ts';
import {
  compareValues,
  type IncomingOrder,
  labelOrderIndex,
  orderIndexOf,
  sortByLabel,
  sortSpliceRows,
} from './spliceOrder.ts';

interface Input {
  /** As stored; what is queued is laid over it here. */
  readonly task: WorkObject;
  readonly snapshot: SnapshotData;
  /** Those at the closure. */
  readonly cables: readonly PackageCable[];
  /** Of the operations that the package doesn't show yet. */
  readonly latest: LatestFieldOperation;
  readonly fallbackCableLabel: string;
}

/** Computed anew at every tick, so nothing in it looks through all splices for each cable. */
export function buildMuffeSpliceModel(input: Input): MuffeSpliceModel {
  const { task, snapshot, fallbackCableLabel } = input;
  const { assignments = [] } = task;
  const planStatus = readPlanStatus(task, snapshot);
  const cables = describeCables(input);
  const cablesById = new Map(cables.map((cable) => [cable.id, cable]));
  const rows = assignments.map((assignment) => keepRow(describeRow(assignment, cablesById, input)));
  const order = labelOrderIndex(cables.filter(({ role }) => role === 'INCOMING'));
  const rowsBySource = groupBy(rows, ({ sourceCableId }) => sourceCableId);
  const groupCables = (role: SpliceCable['role']) =>
    sortByLabel(cables.filter((cable) => cable.role === role)).map((cable) => ({
      cable,
      assignments: sortSpliceRows(rowsBySource.get(cable.id) ?? [], order),
    }));
  const destinationCards = describeDestinations(rows, cables, cablesById, order);
  const mapped = new Set(destinationCards.flatMap((card) => card.assignments));
  return {
    muffeLabel: cleanLabel(task.label, snapshot.designation || 'Muffe'),
    shaftAddress: cleanLabel(task.address, ''),
    planStatus,
    reservesAvailable: snapshot.fieldPlan !== undefined,
    legacyFallback:
      planStatus === 'LEGACY_PACKAGE' ||
      (rows.length > 0 && rows.every((row) => !row.sourceCableId || !row.targetCableId)),
    incoming: groupCables('INCOMING'),
    unknownCables: groupCables('UNKNOWN'),
    destinationCards,
    unmappedAssignments: rows.filter((row) => !mapped.has(row)),
    allAssignments: rows,
    reserves: groupReserves(snapshot, cablesById, order, destinationCards, fallbackCableLabel),
    summary: { ...countRows(rows), reserveCount: countReserves(snapshot) },
  };
}

function readPlanStatus({ planNeedsReview }: WorkObject, { fieldPlan }: SnapshotData): PlanStatus {
  if (fieldPlan === undefined) return 'LEGACY_PACKAGE';
  if (fieldPlan === null) return 'NO_PLAN';
  return planNeedsReview ? 'NEEDS_REVIEW' : 'APPROVED';
}

function describeCables({ task, cables, fallbackCableLabel }: Input): SpliceCable[] {
  const { assignments = [] } = task;
  const sources = new Set(assignments.map(({ sourceCableId }) => sourceCableId));
  const targets = new Set(assignments.map(({ targetCableId }) => targetCableId));
  const roleOf = ({ id, kvzId, popId }: PackageCable): SpliceCable['role'] => {
    if (sources.has(id)) return 'INCOMING';
    if (targets.has(id) || kvzId) return 'OUTGOING';
    return popId ? 'INCOMING' : 'UNKNOWN';
  };
  return cables.map((cable) => describeSpliceCable(cable, task.id, roleOf(cable), fallbackCableLabel));
}

type CablesById = ReadonlyMap<string, SpliceCable>;

function describeRow(
  assignment: WorkAssignment,
  cablesById: CablesById,
  { latest, fallbackCableLabel }: Input,
): SpliceRow {
  const { id, progress, blocked, local, fibers } = assignment;
  const source = cablesById.get(assignment.sourceCableId ?? '');
  const target = cablesById.get(assignment.targetCableId ?? '');
  const start = latest('SPLICE_START', id);
  const completion = latest('SPLICE_COMPLETE', id);
  const isCompleted = progress.completed || completion !== undefined;
  // A cabinet that isn't ready holds nobody up at the closure.
  const isBlocked = !isCompleted && blocked && blocked !== 'WORK_KVZ_NOT_READY';
  const isStarted = progress.startedAt || start;
  return {
    id,
    sourceCableId: assignment.sourceCableId ?? undefined,
    targetCableId: assignment.targetCableId ?? undefined,
    sourceCableLabel: cleanLabel(assignment.sourceCable, source?.label ?? fallbackCableLabel),
    targetCableLabel: cleanLabel(assignment.targetCable, target?.label ?? fallbackCableLabel),
    sourceCableColor: source?.color,
    targetPeerLabel: target?.peerLabel ?? '',
    sourceTubeNumber: assignment.sourceTube ?? undefined,
    targetTubeNumber: assignment.targetTube ?? undefined,
    sourceTubePrefix: source?.peerType === 'KVZ' ? 'Bd' : 'HK-Bd',
    targetTubePrefix: target?.peerType === 'POP' ? 'HK-Bd' : 'Bd',
    fibers: fibers ?? 0,
    state: isCompleted ? 'COMPLETED' : isBlocked ? 'BLOCKED' : isStarted ? 'STARTED' : 'REMAINING',
    localPending:
      local === true || [start, completion].some((queued) => queued && queued.syncStatus !== 'SYNCED'),
    blockedReason: isBlocked ? blocked : undefined,
    raw: assignment,
  };
}

const latestRows = new WeakMap<WorkAssignment, SpliceRow>();

/** The row from before, if nothing about it has changed: then nothing has to draw it anew. */
function keepRow(row: SpliceRow): SpliceRow {
  const known = latestRows.get(row.raw);
  const members = Object.keys(row) as (keyof SpliceRow)[];
  if (known && members.every((member) => known[member] === row[member])) return known;
  latestRows.set(row.raw, row);
  return row;
}

function describeDestinations(
  rows: readonly SpliceRow[],
  cables: readonly SpliceCable[],
  cablesById: CablesById,
  order: IncomingOrder,
): DestinationCard[] {
  const rowsByTarget = groupBy(rows, ({ targetCableId }) => targetCableId);
  const entries = cables
    .filter(({ role }) => role === 'OUTGOING')
    .map((cable) => ({
      cableId: cable.id,
      kvzKey: cable.peerType === 'KVZ' ? cable.peerId : undefined,
      label: cable.peerLabel || cable.label,
      rows: sortSpliceRows(rowsByTarget.get(cable.id) ?? [], order),
      cable,
    }));
  return groupDestinationCards(entries, order).flatMap(([id, ofCard]) => {
    const groups = ofCard.map(
      ({ cable, rows: ofCable }): OutgoingGroup => ({
        cable,
        assignments: ofCable,
        sourceGroups: groupBySource(ofCable, cablesById),
      }),
    );
    const [first] = groups;
    if (!first) return [];
    const assignments = sortSpliceRows(
      groups.flatMap((group) => group.assignments),
      order,
    );
    const { required, completed } = countRows(assignments);
    return {
      id,
      title: groups.find(({ cable }) => cable.peerLabel)?.cable.peerLabel ?? first.cable.label,
      address: groups.find(({ cable }) => cable.peerAddress)?.cable.peerAddress ?? '',
      cables: groups,
      primaryCable: first.cable,
      assignments,
      total: required,
      completed,
    };
  });
}

/** Sorted rows give sorted groups. */
function groupBySource(rows: readonly SpliceRow[], cablesById: CablesById): SourceGroup[] {
  return [...groupBy(rows, ({ sourceCableId }) => sourceCableId)].map(([sourceCableId, ofSource]) => {
    const sourceCable = cablesById.get(sourceCableId ?? '');
    return {
      sourceCable,
      sourceLabel: sourceCable?.label ?? ofSource[0]?.sourceCableLabel ?? '',
      rows: ofSource,
    };
  });
}

function countRows(rows: readonly SpliceRow[]): Omit<SpliceSummary, 'reserveCount'> {
  const count = (...states: readonly SpliceRow['state'][]) =>
    rows.filter(({ state }) => states.includes(state)).length;
  return {
    required: rows.length,
    completed: count('COMPLETED'),
    remaining: count('REMAINING', 'STARTED'),
    blocked: count('BLOCKED'),
    localPending: rows.filter(({ localPending }) => localPending).length,
  };
}

function countReserves({ fieldPlan }: SnapshotData): number | undefined {
  return fieldPlan === undefined ? undefined : (fieldPlan?.reserves.length ?? 0);
}

function groupReserves(
  { fieldPlan }: SnapshotData,
  cablesById: CablesById,
  order: IncomingOrder,
  destinations: readonly DestinationCard[],
  fallbackCableLabel: string,
): ReserveGroup[] {
  const numbersByCable = new Map<string, Set<number>>();
  for (const { connectionId, number } of fieldPlan?.reserves ?? []) {
    if (!connectionId || typeof number !== 'number') continue;
    numbersByCable.set(connectionId, (numbersByCable.get(connectionId) ?? new Set()).add(number));
  }
  const outgoing = destinations.flatMap((card) => card.cables.map(({ cable }) => cable.id));
  const ranks = new Map([...order.keys(), ...outgoing].map((id, rank) => [id, rank]));
  return [...numbersByCable]
    .map(([connectionId, numbers]): ReserveGroup => {
      const cable = cablesById.get(connectionId);
      const isTrunk = cable?.role === 'INCOMING' && cable.peerType !== 'KVZ';
      return {
        connectionId,
        cable,
        cableLabel: cable ? nameReserveCable(cable) : fallbackCableLabel,
        numbers: [...numbers].sort((a, b) => a - b),
        prefix: isTrunk ? 'HK-Bd' : 'Bd',
      };
    })
    .sort(
      (a, b) =>
        orderIndexOf(ranks, a.connectionId) - orderIndexOf(ranks, b.connectionId) ||
        naturalCompare(a.cableLabel, b.cableLabel) ||
        compareValues(a.connectionId, b.connectionId),
    );
}

function nameReserveCable({ peerLabel, label, rezizCount }: SpliceCable): string {
  return [peerLabel, label, rezizCount ? `${rezizCount}F` : ''].filter((part) => part !== '').join(' · ');
}
