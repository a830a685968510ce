import type { PackageChecklistEntry, SnapshotData } from '../../core/contracts/offlinePackage.ts';
import type { WorkAssignment, WorkObject } from '../../core/contracts/work.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import type { LatestFieldOperation } from '../../offline/queue/findLatestIn.ts';
import type { TopologyChecklistItem, TopologyNode } from './TopologyModel.ts';
import { topologyNodeStatus } from './topologyNodeStatus.ts';

const kinds = { Pop: 'POP', Muffe: 'MUFFE', Kvz: 'KVZ' } as const;

/** Describes an object for the drawing, with the queued work applied. */
export function describeNode(
  object: WorkObject,
  data: SnapshotData,
  latest: LatestFieldOperation,
  /** EVS numbers that the server lists for a POP. */
  onlineEvsNumbers: readonly number[] = [],
): TopologyNode {
  const kind = kinds[object.kind];
  const rawStatus = data.status ?? object.status ?? 'NOT_STARTED';
  const progressPercent = object.progress?.percent ?? null;
  const node = {
    id: object.id,
    kind,
    label: cleanLabel(object.label, kind),
    address: cleanLabel(object.address ?? data.address ?? data.schacht?.address, ''),
    rawStatus,
    status: topologyNodeStatus(rawStatus, progressPercent),
    progressPercent,
    evsNumbers: [],
  };
  if (object.kind === 'Kvz') return { ...node, ...describeKvz(object.id, data, latest) };
  const splices = countSplices(object.assignments ?? [], latest);
  if (object.kind === 'Muffe') {
    return { ...node, ...splices, checklist: muffeChecklist(object, data, latest) };
  }
  return {
    ...node,
    ...splices,
    ...describePop(object.id, data, latest),
    evsNumbers: findEvsNumbers(object, data, onlineEvsNumbers),
  };
}

export function isSpliced({ id, progress }: WorkAssignment, latest: LatestFieldOperation): boolean {
  return latest('SPLICE_COMPLETE', id)?.wire.payload.completed ?? progress.completed;
}

function countSplices(assignments: readonly WorkAssignment[], latest: LatestFieldOperation) {
  return {
    spliceTotal: assignments.length,
    spliceCompleted: assignments.filter((assignment) => isSpliced(assignment, latest)).length,
  };
}

function describeKvz(id: string, data: SnapshotData, latest: LatestFieldOperation) {
  const { housingType = null, plannedCassettes, installedCassettes, checklist = [] } = data;
  return {
    subtitle: housingType ?? undefined,
    housingType,
    plannedCassettes: plannedCassettes ?? undefined,
    installedCassettes:
      latest('KVZ_CASSETTES', id)?.wire.payload.installed ?? installedCassettes ?? undefined,
    checklist: checklist
      // Cassettes are counted, not checked.
      .filter(({ item }) => item?.code !== 'CASSETTES')
      .map((entry) => {
        const code = codeOf(entry);
        const labelKey = entry.item?.translationKey ?? `checklist.${code}`;
        return checklistItem({ code, labelKey }, entry.completed, latest('KVZ_CHECKLIST', id, code));
      }),
  };
}

function muffeChecklist(object: WorkObject, data: SnapshotData, latest: LatestFieldOperation) {
  const isHouseDistribution = object.isHouseDistribution || data.isHouseDistribution;
  const texts = isHouseDistribution ? 'houseDistribution.checklist' : 'offlineField.muffe';
  return (data.checklist ?? []).map((entry) => {
    const code = codeOf(entry);
    const queued = latest('MUFFE_CHECKLIST', object.id, code);
    return checklistItem({ code, labelKey: `${texts}.${code}` }, entry.completed, queued);
  });
}

function describePop(id: string, data: SnapshotData, latest: LatestFieldOperation) {
  const installation = checklistItem(
    { code: 'POP_INSTALLATION', labelKey: 'work.popInstalled', labelFallback: 'PoP Installation' },
    data.installationCompleted ?? false,
    latest('POP_INSTALLATION', id),
  );
  const physicalType = data.physicalType ?? 'POP';
  return {
    subtitle: physicalType,
    physicalType,
    installationCompleted: installation.completed,
    checklist: [installation],
  };
}

function findEvsNumbers(
  { assignments = [] }: WorkObject,
  { fieldPlan }: SnapshotData,
  onlineEvsNumbers: readonly number[],
): readonly number[] {
  const numbers = new Set([
    ...assignments.map(({ evs }) => evs),
    ...(fieldPlan?.freePositions ?? []).map(({ evs }) => evs),
    ...(fieldPlan?.reserves ?? []).map(({ referenceEvsNumber }) => referenceEvsNumber),
    ...onlineEvsNumbers,
  ]);
  return [...numbers].filter(isEvsNumber).sort((a, b) => a - b);
}

function isEvsNumber(value: number | null | undefined): value is number {
  return Number.isInteger(value) && Number(value) > 0;
}

function codeOf({ code, item }: PackageChecklistEntry): string {
  return item?.code ?? code ?? '';
}

interface ItemName {
  readonly code: string;
  readonly labelKey: string;
  readonly labelFallback?: string;
}

/** A queued change takes precedence over the state in the package. */
function checklistItem(
  name: ItemName,
  isStored: boolean,
  queued: (QueuedOperation & { wire: { payload: { completed: boolean } } }) | undefined,
): TopologyChecklistItem {
  const { code, labelKey, labelFallback = code } = name;
  return {
    code,
    labelKey,
    labelFallback,
    completed: queued?.wire.payload.completed ?? isStored,
    pending: queued !== undefined && queued.syncStatus !== 'SYNCED',
  };
}
