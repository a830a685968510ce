import { KvzChecklistCode } from '../../core/contracts/enumerations.ts';
import type {
  ObjectSnapshot,
  PackageCable,
  SnapshotData,
  WorkPackage,
} from '../../core/contracts/offlinePackage.ts';
import type { WorkAssignment, WorkObject } from '../../core/contracts/work.ts';
import { nameSplicedTube } from '../../core/display/nameSplicedTube.ts';
import { cableObjectIds } from '../packages/cableObjectIds.ts';
import { memoizeByReference } from '../packages/memoizeByReference.ts';
import { blockingCode } from './blockingCode.ts';
import { findOpenIssues, isMarked, isMeasured } from './findOpenIssues.ts';
import type { ObjectRemainingWork, RemainingWorkItem } from './remainingWork.ts';

/**
 * The remaining work and the warnings of one object. Expects the package with pending operations applied. The
 * result is memoized until the object, its snapshot or its cables change.
 */
export function describeRemainingWork(workPackage: WorkPackage, object: WorkObject): ObjectRemainingWork {
  const snapshot = indexSnapshots(workPackage.snapshots).get(object.id) ?? null;
  const cables = indexCables(workPackage.cables).get(object.id) ?? [];
  const known = descriptions.get(object);
  if (known && known.snapshot === snapshot && hasSameEntries(known.cables, cables)) return known;
  const description = snapshot
    ? describeObject(object, snapshot, cables)
    : describeWithoutDetail(object, cables);
  descriptions.set(object, description);
  return description;
}

const descriptions = new WeakMap<WorkObject, ObjectRemainingWork>();

function hasSameEntries(a: readonly PackageCable[], b: readonly PackageCable[]): boolean {
  return a.length === b.length && a.every((cable, index) => cable === b[index]);
}

// Memoized by list instead of by package, since lists without pending changes keep their reference.
const indexSnapshots = memoizeByReference(
  (snapshots: readonly ObjectSnapshot[]) => new Map(snapshots.map(({ id, data }) => [id, data])),
);

const indexCables = memoizeByReference((cables: readonly PackageCable[]) => {
  const cablesByObject = new Map<string, PackageCable[]>();
  for (const cable of cables) {
    for (const objectId of cableObjectIds(cable)) {
      const atObject = cablesByObject.get(objectId);
      if (atObject) atObject.push(cable);
      else cablesByObject.set(objectId, [cable]);
    }
  }
  return cablesByObject;
});

function describeObject(
  object: WorkObject,
  snapshot: SnapshotData,
  cables: readonly PackageCable[],
): ObjectRemainingWork {
  const form = formOf(object, snapshot);
  const assignments = listPlannedSplices(object, form);
  const work = [
    ...describeInstallation(form, snapshot),
    ...cables.flatMap(describeCableWarnings),
    ...assignments.map((assignment) => describeSplice(assignment, cables)),
    ...describeDependencies(assignments),
    ...findOpenIssues(snapshot.issues ?? [], { object, snapshot, cables }).map(({ id, code }) =>
      warn(`issue:${id}`, 'OTHER', `issueCodes.${code}`),
    ),
    ...describePlan(object, form),
  ];
  const installationUnits = countInstallationUnits(form, snapshot, work);
  const items = installationUnits.known
    ? work
    : [...work, warn('incomplete-checklist', 'OTHER', 'remaining.incomplete')];
  return {
    object,
    snapshot,
    items,
    remaining: items.filter(({ completed, warning }) => !completed && !warning),
    completed: items.filter(({ completed, warning }) => completed && !warning),
    warnings: items.filter(({ warning }) => warning),
    cables,
    assignments,
    local: [object, snapshot, ...cables].some(({ local }) => local),
    installationUnits,
    installation: findInstallation(object),
  };
}

function describeWithoutDetail(object: WorkObject, cables: readonly PackageCable[]): ObjectRemainingWork {
  return {
    object,
    snapshot: null,
    items: [],
    remaining: [],
    completed: [],
    warnings: [warn('snapshot', 'OTHER', 'remaining.incomplete')],
    cables,
    assignments: [],
    local: false,
    installationUnits: { done: 0, total: 0, known: false },
    installation: findInstallation(object),
  };
}

function findInstallation({ components }: WorkObject): ObjectRemainingWork['installation'] {
  return components?.find(({ kind }) => kind === 'INSTALLATION');
}

/** A house distribution is a closure that is handled like a cabinet. */
type WorkForm = 'Kvz' | 'Muffe' | 'HouseDistribution' | 'Pop';

function formOf(object: WorkObject, snapshot: SnapshotData): WorkForm {
  const isHouseDistribution = object.isHouseDistribution || snapshot.isHouseDistribution;
  return object.kind === 'Muffe' && isHouseDistribution ? 'HouseDistribution' : object.kind;
}

function describeInstallation(form: WorkForm, snapshot: SnapshotData): RemainingWorkItem[] {
  switch (form) {
    case 'Kvz':
      return describeChecklist(snapshot, 'checklist').map((item) =>
        item.category === 'CASSETTES' ? countCassettes(item, snapshot) : item,
      );
    case 'HouseDistribution':
      return [
        ...describeChecklist(snapshot, 'houseDistribution.checklist'),
        describeCassetteChoice(snapshot),
      ];
    case 'Muffe':
      return [
        ...describeChecklist(snapshot, 'network.checklist'),
        describeCassetteChoice(snapshot),
        ...describeDirections(snapshot),
        describeConfirmation(snapshot),
      ];
    case 'Pop':
      return [
        {
          id: 'installation',
          category: 'CABLE',
          label: 'remaining.popInstallation',
          completed: snapshot.installationCompleted === true,
          local: snapshot.local,
        },
      ];
  }
}

function describeChecklist({ checklist = [] }: SnapshotData, labels: string): RemainingWorkItem[] {
  return checklist.map(({ id, item, code: ownCode, completed, local }) => {
    const code = item?.code ?? ownCode ?? '';
    return { id: id ?? code, category: code, label: `${labels}.${code}`, completed, local };
  });
}

function countCassettes(item: RemainingWorkItem, snapshot: SnapshotData): RemainingWorkItem {
  const { installedCassettes, plannedCassettes } = snapshot;
  return {
    ...item,
    completed: installedCassettes === plannedCassettes,
    done: installedCassettes ?? undefined,
    total: plannedCassettes ?? undefined,
  };
}

function describeCassetteChoice({ installedCassettes, local }: SnapshotData): RemainingWorkItem {
  return {
    id: 'muffe-cassettes',
    category: 'CASSETTES',
    label: 'materials.muffeCassettes.heading',
    completed: installedCassettes === 6 || installedCassettes === 12,
    local,
  };
}

function describeDirections({ works = [] }: SnapshotData): RemainingWorkItem[] {
  return works.map(({ id, prepared, connection, local }) => ({
    id,
    category: 'DIRECTIONS',
    label: 'offlineField.direction',
    completed: prepared,
    context: connection?.cableDesignation || connection?.lineIdentifier || undefined,
    local,
  }));
}

function describeConfirmation({ connectionsConfirmed, works = [], local }: SnapshotData): RemainingWorkItem {
  return {
    id: 'confirmation',
    category: 'CONNECTIONS',
    label: 'remaining.categories.CONNECTIONS',
    completed: connectionsConfirmed === true,
    reason: works.length === 0 ? 'WORK_DEPENDENCY_UNKNOWN' : undefined,
    local,
  };
}

function describeCableWarnings(cable: PackageCable): RemainingWorkItem[] {
  const { id, label, ends, local } = cable;
  const about = { context: label ?? undefined, cableId: id, local };
  const unmarked = ends.filter((end) => !isMarked(end));
  const hasIssue = ends.some(({ markerIssue }) => markerIssue);
  const warnings: RemainingWorkItem[] = [];
  if (!isMeasured(cable)) {
    warnings.push({
      ...warn(`markers:${id}`, 'MARKERS', 'remaining.markerData'),
      ...about,
      missingSides: unmarked.map(({ side }) => side),
      done: ends.length - unmarked.length,
      total: ends.length,
      reason: hasIssue ? 'remaining.markerIssue' : undefined,
    });
  }
  if (ends.some(({ physicalLabelInstalled }) => physicalLabelInstalled === false)) {
    warnings.push({ ...warn(`labels:${id}`, 'MARKERS', 'remaining.physicalLabels'), ...about });
  }
  return warnings;
}

function listPlannedSplices({ assignments = [] }: WorkObject, form: WorkForm): WorkAssignment[] {
  if (form !== 'Muffe' && form !== 'Pop') return [];
  return assignments.filter(({ plan }) => !plan?.status || plan.status === 'APPROVED');
}

function describeSplice(assignment: WorkAssignment, cables: readonly PackageCable[]): RemainingWorkItem {
  const { kind, progress, sourceCable, targetCable, targetTube, evs, fibers } = assignment;
  const source = `${sourceCable ?? ''} · ${nameSplicedTube(assignment, 'source', cables)}`;
  const target = `${targetCable ?? 'EVS'} ${targetTube ?? evs ?? ''}`;
  return {
    id: assignment.id,
    category: 'SPLICES',
    label: kind === 'POP_EVS_SPLICE' ? 'remaining.evsSplice' : 'remaining.splice',
    completed: progress.completed,
    context: `${source} → ${target}`.trim(),
    done: progress.completed ? (fibers ?? 0) : 0,
    total: fibers ?? undefined,
    reason: blockingCode(assignment),
    local: assignment.local,
  };
}

/** One warning per cause, however many splices it blocks. */
function describeDependencies(assignments: readonly WorkAssignment[]): RemainingWorkItem[] {
  const codes = new Set(
    assignments.filter(({ progress, local }) => !progress.completed || local).map(blockingCode),
  );
  return [...codes].flatMap((code) =>
    code ? [{ ...warn(`dependency:${code}`, 'OTHER', 'remaining.dependency'), reason: code }] : [],
  );
}

function describePlan({ planNeedsReview, progress }: WorkObject, form: WorkForm): RemainingWorkItem[] {
  if (form === 'HouseDistribution') return [];
  if (planNeedsReview) return [warn('plan-review', 'PLAN', 'compactWork.planReview')];
  return progress.planningComplete ? [] : [warn('plan', 'PLAN', 'remaining.planMissing')];
}

const UNIT_CATEGORIES: Record<WorkForm, readonly string[]> = {
  Kvz: KvzChecklistCode.options,
  HouseDistribution: ['ENCLOSURE', 'CABLE', 'CASSETTES'],
  Muffe: ['ENCLOSURE', 'CABLE', 'CASSETTES', 'DIRECTIONS'],
  Pop: ['CABLE'],
};

function countInstallationUnits(
  form: WorkForm,
  { installationCompleted }: SnapshotData,
  items: readonly RemainingWorkItem[],
): ObjectRemainingWork['installationUnits'] {
  const units = items.filter(({ category, warning }) => !warning && UNIT_CATEGORIES[form].includes(category));
  const isListed = (category: string) => units.some((unit) => unit.category === category);
  const known = {
    Kvz: () => UNIT_CATEGORIES.Kvz.every(isListed),
    HouseDistribution: () => ['ENCLOSURE', 'CABLE'].every(isListed),
    Muffe: () => ['ENCLOSURE', 'CABLE'].every(isListed),
    Pop: () => typeof installationCompleted === 'boolean',
  }[form]();
  return { done: units.filter(({ completed }) => completed).length, total: units.length, known };
}

function warn(id: string, category: string, label: string): RemainingWorkItem {
  return { id, category, label, completed: false, warning: true };
}
