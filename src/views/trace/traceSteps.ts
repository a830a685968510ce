import type { PackageCable, SnapshotData } from '../../core/contracts/offlinePackage.ts';
import type { RouteStep, StepState } from '../../core/contracts/routeTrace.ts';
import type { WorkAssignment } from '../../core/contracts/work.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { tubeWord } from '../../core/display/nameTube.ts';
import { blockingCode } from '../../offline/work/blockingCode.ts';
import type { Network } from './indexNetwork.ts';
import { splitMuffeLabel } from './splitMuffeLabel.ts';
import { tubeKey } from './tubes.ts';

type Step<Type extends RouteStep['type']> = Extract<RouteStep, { type: Type }>;
export type CableStep = Step<'CABLE'>;
/** A step where fibres are spliced. */
export type SpliceStep = Step<'MUFFE'> | Step<'POP_EVS'>;

/** A step at an object, which may be missing in the package. */
export type NodeStep = Step<'KVZ'> | SpliceStep;

/** What is planned for a tube at a closure or POP. */
export interface PlannedWork {
  readonly assignment: WorkAssignment | null;
  readonly state: StepState;
  /** The house to which the tube leads from there. */
  readonly house?: string | undefined;
}

export function isSpliceStep(step: RouteStep): step is SpliceStep {
  return step.type === 'MUFFE' || step.type === 'POP_EVS';
}

export function isSplicedStep(step: RouteStep): step is SpliceStep {
  return isSpliceStep(step) && step.assignmentId !== null;
}

export function assignmentStepState(assignment: WorkAssignment, conflicts: ReadonlySet<string>): StepState {
  if (conflicts.has(assignment.id)) return 'CONFLICT';
  if (assignment.progress.completed) return 'COMPLETED';
  if (blockingCode(assignment)) return 'BLOCKED';
  return assignment.progress.startedAt ? 'STARTED' : 'NOT_STARTED';
}

export function cableTubeStep(cable: PackageCable, tubeNumber: number): CableStep {
  const { id, label, cableColor = null, rezizCount = null, calculatedLength } = cable;
  return {
    type: 'CABLE',
    id,
    label: label || id,
    cableColor,
    rezizCount,
    tubeId: tubeKey({ cableId: id, number: tubeNumber }),
    tubeNumber,
    tubePrefix: tubeWord(cable),
    calculatedLength: calculatedLength == null ? null : String(calculatedLength),
    microductA: null,
    microductB: null,
  };
}

export function kvzTraceStep(
  { findObject, findSnapshot }: Network,
  id: string,
  cable: PackageCable,
): NodeStep {
  const kvz = findObject(id);
  const endpoint = endpointOf(cable, id);
  const isReady =
    kvz !== undefined && (isChecklistDone(findSnapshot(id)) ?? kvz.installationComplete ?? false);
  return {
    type: 'KVZ',
    id,
    isMissing: !kvz,
    label: kvz ? cleanLabel(kvz.label, id) : cleanLabel(endpoint?.label, 'KVz'),
    address: (kvz ?? endpoint)?.address ?? null,
    ready: isReady,
    installationComplete: isReady,
  };
}

export function muffeTraceStep(
  { findObject }: Network,
  id: string,
  cable: PackageCable,
  { assignment, state, house }: PlannedWork,
): NodeStep {
  const muffe = findObject(id);
  const endpoint = endpointOf(cable, id);
  const label = muffe?.label ?? endpoint?.label;
  return {
    type: 'MUFFE',
    id,
    isMissing: !muffe,
    ...splitMuffeLabel(label),
    label: cleanLabel(label, 'Muffe'),
    address: muffe?.address ?? endpoint?.address ?? null,
    isTransit: false,
    house,
    assignmentId: assignment?.id ?? null,
    state,
    blockedReason: (assignment && blockingCode(assignment)) ?? null,
    sourceTube: assignment?.sourceTube ?? null,
    targetTube: assignment?.targetTube ?? null,
  };
}

export function popTraceStep(
  { findObject }: Network,
  id: string,
  cable: PackageCable,
  { assignment, state }: PlannedWork,
): NodeStep {
  const pop = findObject(id);
  const endpoint = endpointOf(cable, id);
  return {
    type: 'POP_EVS',
    popId: id,
    isMissing: !pop,
    popLabel: cleanLabel(pop?.label ?? endpoint?.label, 'PoP'),
    popAddress: pop?.address ?? endpoint?.address ?? null,
    assignmentId: assignment?.id ?? null,
    state,
    blockedReason: (assignment && blockingCode(assignment)) ?? null,
    evsNumber: assignment?.evs ?? null,
    cassette: assignment?.cassette ?? null,
    position: assignment?.position ?? null,
    rezizRange: assignment?.rezizRange ?? null,
  };
}

function endpointOf({ endpoints = [] }: PackageCable, objectId: string) {
  return endpoints.find((endpoint) => endpoint?.id === objectId);
}

/**
 * Returns null if there is no checklist. The item for cassettes isn't checked: it is done when all are installed.
 */
function isChecklistDone(data: SnapshotData | undefined): boolean | null {
  if (!data?.checklist?.length) return null;
  return data.checklist.every(({ item, code, completed }) =>
    (item?.code ?? code) === 'CASSETTES' ? data.installedCassettes === data.plannedCassettes : completed,
  );
}
