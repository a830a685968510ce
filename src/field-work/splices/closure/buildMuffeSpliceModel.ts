/*
 * Turns a closure's packaged task, cables and field plan into the model that the splice screens
 * show. Cables are described first and get a role, then each assignment becomes a row that takes
 * labels and colours from them. The order of the incoming cables is calculated once and passed to
 * every later step, so source groups, destination cards and reserves agree with each other. The
 * rows are shared between these views, not rebuilt for each of them.
 */
import type { PackageCable, SnapshotData } from '../../../core/contracts/offlinePackage.ts';
import type { WorkAssignment, WorkObject } from '../../../core/contracts/work.ts';
import { cleanLabel } from '../../../core/display/cleanLabel.ts';
import { groupBy } from '../../../core/display/groupBy.ts';
import { nameMentionedCableBesideEnds } from '../../../core/display/nameMentionedCable.ts';
import { tubeWord } from '../../../core/display/nameTube.ts';
import { naturalCompare } from '../../../core/display/naturalCompare.ts';
import { toNumber } from '../../../core/display/toNumber.ts';
import { countRows } from './countRows.ts';
import { describeSpliceCable } from './describeSpliceCable.ts';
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
} from './MuffeSpliceModel.ts';
import { readSpliceState } from './readSpliceState.ts';
import {
  compareValues,
  type IncomingOrder,
  labelOrderIndex,
  orderIndexOf,
  sortByLabel,
  sortSpliceRows,
} from './spliceOrder.ts';

interface Input {
  readonly task: WorkObject;
  readonly snapshot: SnapshotData;
  /** The cables at the closure. */
  readonly cables: readonly PackageCable[];
  /**
   * Used for a splice side that has neither an id nor a label, and for reserves on a cable that
   * isn't at the closure.
   */
  readonly fallbackCableLabel: string;
}

/** Builds the model of a closure from the package alone. `layQueueOver` then applies the queued changes. */
export function buildMuffeSpliceModel(input: Input): MuffeSpliceModel {
  const { task, snapshot, fallbackCableLabel } = input;
  const { assignments = [] } = task;
  const planStatus = readPlanStatus(task, snapshot);
  const cables = describeCables(input);
  const cablesById = new Map(cables.map((cable) => [cable.id, cable]));
  const rows = assignments.map((assignment) => describeRow(assignment, cablesById, fallbackCableLabel));
  // Only incoming cables take part, because rows and cards are sorted by the tube that a splice
  // comes from.
  const order = labelOrderIndex(cables.filter(({ role }) => role === 'INCOMING'));
  // Rows without a source cable share the key undefined. No cable asks for it, so they appear in
  // none of the cable groups.
  const rowsBySource = groupBy(rows, ({ sourceCableId }) => sourceCableId);
  const groupCables = (role: SpliceCable['role']) =>
    sortByLabel(cables.filter((cable) => cable.role === role)).map((cable) => ({
      cable,
      assignments: sortSpliceRows(rowsBySource.get(cable.id) ?? [], order),
    }));
  const destinationCards = describeDestinations(rows, cables, cablesById, order);
  // Compares rows by identity. `unmappedAssignments` is right only as long as sorting and grouping
  // pass on the same row objects; a copied row would be listed as unmapped although it is on a
  // card.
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

/**
 * undefined and null must stay apart here: the first is a package that doesn't know field plans,
 * the second a closure without one. `planNeedsReview` matters only if there is a plan.
 */
function readPlanStatus({ planNeedsReview }: WorkObject, { fieldPlan }: SnapshotData): PlanStatus {
  if (fieldPlan === undefined) return 'LEGACY_PACKAGE';
  if (fieldPlan === null) return 'NO_PLAN';
  return planNeedsReview ? 'NEEDS_REVIEW' : 'APPROVED';
}

function describeCables({ task, cables }: Input): SpliceCable[] {
  const { assignments = [] } = task;
  const sources = new Set(assignments.map(({ sourceCableId }) => sourceCableId));
  const targets = new Set(assignments.map(({ targetCableId }) => targetCableId));
  // The first match decides, and splices count more than the cable's ends. A cable to a cabinet is
  // incoming as soon as one splice starts on it, and a cable on which splices both start and end
  // is incoming too. A cable without splices is judged by its cabinet or POP, and one with neither
  // is unknown.
  const roleOf = ({ id, kvzId, popId }: PackageCable): SpliceCable['role'] => {
    if (sources.has(id)) return 'INCOMING';
    if (targets.has(id) || kvzId) return 'OUTGOING';
    return popId ? 'INCOMING' : 'UNKNOWN';
  };
  return cables.map((cable) => describeSpliceCable(cable, task.id, roleOf(cable), cables));
}

type CablesById = ReadonlyMap<string, SpliceCable>;

/**
 * Works even if a cable isn't at the closure. The colour is then undefined, the peer label is
 * empty, and the name comes from what the assignment itself mentions.
 */
function describeRow(
  assignment: WorkAssignment,
  cablesById: CablesById,
  fallbackCableLabel: string,
): SpliceRow {
  const { id, fibers } = assignment;
  const source = cablesById.get(assignment.sourceCableId ?? '');
  const target = cablesById.get(assignment.targetCableId ?? '');
  const nameSide = (id: string | null | undefined, label: string | null | undefined) =>
    id || label ? nameMentionedCableBesideEnds({ id, label }, []) : fallbackCableLabel;
  return {
    id,
    sourceCableId: assignment.sourceCableId ?? undefined,
    targetCableId: assignment.targetCableId ?? undefined,
    sourceCableLabel: source?.label ?? nameSide(assignment.sourceCableId, assignment.sourceCable),
    targetCableLabel: target?.label ?? nameSide(assignment.targetCableId, assignment.targetCable),
    sourceCableColor: source?.color,
    targetCableColor: target?.color,
    targetPeerLabel: target?.peerLabel ?? '',
    sourceTubeNumber: toNumber(assignment.sourceTube),
    targetTubeNumber: toNumber(assignment.targetTube),
    sourceTubePrefix: tubeWord(source, 'source'),
    targetTubePrefix: tubeWord(target, 'target'),
    fibers: fibers ?? 0,
    ...readSpliceState(assignment),
    raw: assignment,
  };
}

function describeDestinations(
  rows: readonly SpliceRow[],
  cables: readonly SpliceCable[],
  cablesById: CablesById,
  order: IncomingOrder,
): DestinationCard[] {
  const rowsByTarget = groupBy(rows, ({ targetCableId }) => targetCableId);
  // Only a cabinet provides a `kvzKey`. Cables to another closure get none, so each of them has
  // its own card even if they lead to the same place.
  const entries = cables
    .filter(({ role }) => role === 'OUTGOING')
    .map((cable) => ({
      cableId: cable.id,
      kvzKey: cable.peerType === 'KVZ' ? cable.peerId : undefined,
      label: cable.peerLabel || cable.label,
      rows: sortSpliceRows(rowsByTarget.get(cable.id) ?? [], order),
      cable,
    }));
  // `flatMap` accepts both results of the callback: an object is added as one card, and an empty
  // array adds nothing.
  return groupDestinationCards(entries, order).flatMap(([id, ofCard]) => {
    const groups = ofCard.map(
      ({ cable, rows: ofCable }): OutgoingGroup => ({
        cable,
        assignments: ofCable,
        sourceGroups: groupBySource(ofCable, cablesById),
      }),
    );
    // The entries arrive sorted, so this is the cable with the earliest splice, and it becomes the
    // card's primary cable.
    const [first] = groups;
    if (!first) return [];
    // Sorts again, because joining sorted lists doesn't give a sorted one: a cable with tubes 1
    // and 3 followed by a cable with tube 2 would read 1, 3, 2.
    const assignments = sortSpliceRows(
      groups.flatMap((group) => group.assignments),
      order,
    );
    return {
      id,
      title: groups.find(({ cable }) => cable.peerLabel)?.cable.peerLabel ?? first.cable.label,
      address: groups.find(({ cable }) => cable.peerAddress)?.cable.peerAddress ?? '',
      cables: groups,
      primaryCable: first.cable,
      assignments,
    };
  });
}

/** Expects sorted rows, so that the groups are sorted as well. */
function groupBySource(rows: readonly SpliceRow[], cablesById: CablesById): SourceGroup[] {
  // Groups appear in the order in which their first row does. The label is taken from that row,
  // since `sourceCable` is undefined if the cable isn't at the closure.
  return [...groupBy(rows, ({ sourceCableId }) => sourceCableId)].map(([sourceCableId, ofSource]) => {
    const sourceCable = cablesById.get(sourceCableId ?? '');
    return {
      sourceCable,
      sourceLabel: ofSource[0]?.sourceCableLabel ?? '',
      assignments: ofSource,
    };
  });
}

/**
 * Counts the written entries, including duplicates and those that `groupReserves` skips. The
 * result can be higher than the number of listed tubes. A missing plan gives 0, an older package
 * undefined.
 */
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
  // A set for each cable drops repeated tubes: 10, 9, 10 leaves 10 and 9, which are sorted to 9,
  // 10 below.
  const numbersByCable = new Map<string, Set<number>>();
  for (const { connectionId, number: written } of fieldPlan?.reserves ?? []) {
    const number = toNumber(written);
    // Without a cable or a readable number there is nothing to list. The number is compared with
    // undefined so that 0 isn't dropped.
    if (!connectionId || number === undefined) continue;
    numbersByCable.set(connectionId, (numbersByCable.get(connectionId) ?? new Set()).add(number));
  }
  const outgoing = destinations.flatMap((card) => card.cables.map(({ cable }) => cable.id));
  // Incoming cables rank first, then the outgoing ones in the order of their cards. With "t"
  // incoming and "a" outgoing, the ranks are 0 and 1. Labels and ids decide between cables that
  // have no rank.
  const ranks = new Map([...order.keys(), ...outgoing].map((id, rank) => [id, rank]));
  return [...numbersByCable]
    .map(([connectionId, numbers]): ReserveGroup => {
      const cable = cablesById.get(connectionId);
      return {
        connectionId,
        cable,
        cableLabel: cable ? nameReserveCable(cable) : fallbackCableLabel,
        numbers: [...numbers].sort((a, b) => a - b),
        prefix: tubeWord(cable),
      };
    })
    .sort(
      (a, b) =>
        orderIndexOf(ranks, a.connectionId) - orderIndexOf(ranks, b.connectionId) ||
        naturalCompare(a.cableLabel, b.cableLabel) ||
        compareValues(a.connectionId, b.connectionId),
    );
}

/**
 * Joins the parts that aren't empty, for example "a · a" for a named cable and its cabinet, or "t
 * · 144F" for a cable without a peer label. The far end is added only to named cables.
 */
function nameReserveCable({ isNamed, peerLabel, label, rezizCount }: SpliceCable): string {
  return [label, isNamed ? peerLabel : '', rezizCount ? `${rezizCount}F` : '']
    .filter((part) => part !== '')
    .join(' · ');
}
