import type {
  ObjectSnapshot,
  PackageCable,
  SnapshotData,
  WorkPackage,
} from '../../core/contracts/offlinePackage.ts';
import type { WorkObject } from '../../core/contracts/work.ts';
import { markerDifference } from '../../core/display/decimals.ts';
import type { QueuedOperation } from '../offlineTypes.ts';
import { findAppended } from '../queue/findAppended.ts';
import { indexPackage } from './indexPackage.ts';
import { selectPackageOperations } from './selectPackageOperations.ts';

const NO_OPERATIONS: readonly QueuedOperation[] = [];

interface Overlay {
  readonly operations: readonly QueuedOperation[];
  readonly overlaid: WorkPackage;
}
const latestOverlays = new WeakMap<WorkPackage, Overlay>();

/**
 * The package with the queued changes applied (an overlay), so that they show before the server has them. The
 * stored package isn't modified; unchanged parts are shared. The result is frozen, memoized by package and queue,
 * and continued incrementally when the queue has only grown.
 */
export function applyPendingOperations<Package extends WorkPackage>(
  workPackage: Package,
  queue: readonly QueuedOperation[] = NO_OPERATIONS,
): Package {
  const operations = selectPackageOperations(workPackage, queue);
  const known = latestOverlays.get(workPackage) ?? { operations: NO_OPERATIONS, overlaid: workPackage };
  const added = findAppended(known.operations, operations);
  const overlaid = added
    ? layOver(known.overlaid, indexPackage(workPackage), added)
    : layOver(workPackage, indexPackage(workPackage), operations);
  latestOverlays.set(workPackage, { operations, overlaid });
  // The cast is safe: a memoized overlay was derived from this very package.
  return overlaid as Package;
}

/** Overlays keep the order of the package's records, so the positions of the package's index also apply to them. */
function layOver(
  workPackage: WorkPackage,
  positions: ReturnType<typeof indexPackage>,
  operations: readonly QueuedOperation[],
): WorkPackage {
  if (operations.length === 0) return workPackage;
  return Object.freeze({
    ...workPackage,
    objects: changeHolders(workPackage.objects, positions.objects, operations, changeObject),
    snapshots: changeHolders(workPackage.snapshots, positions.snapshots, operations, changeSnapshot),
    cables: changeHolders(workPackage.cables, positions.cables, operations, changeCable),
  });
}

/** Returns the same array if no operation changes anything in it. */
function changeHolders<Holder>(
  holders: Holder[],
  positions: ReadonlyMap<string, readonly number[]>,
  operations: readonly QueuedOperation[],
  changeHolder: (holder: Holder, operation: QueuedOperation) => Holder,
): Holder[] {
  const changed = new Map<number, Holder>();
  for (const operation of operations) {
    for (const position of positions.get(operation.wire.objectId) ?? []) {
      const holder = changed.get(position) ?? holders[position];
      if (holder !== undefined) changed.set(position, changeHolder(holder, operation));
    }
  }
  return changed.size === 0
    ? holders
    : mapFrozen(holders, (holder, position) => changed.get(position) ?? holder);
}

function changeObject(object: WorkObject, operation: QueuedOperation): WorkObject {
  const { wire } = operation;
  const mark = markOf(operation);
  if (wire.objectId === object.id) return change(object, mark);
  if (wire.operationType !== 'SPLICE_START' && wire.operationType !== 'SPLICE_COMPLETE') return object;
  const assignments = mapFrozen(object.assignments ?? [], (assignment) => {
    if (assignment.id !== wire.objectId) return assignment;
    if (wire.operationType === 'SPLICE_START') {
      return change(assignment, {
        ...mark,
        progress: change(assignment.progress, { startedAt: wire.createdAt }),
      });
    }
    const { completed } = wire.payload;
    return change(assignment, {
      ...mark,
      progress: change(assignment.progress, { completed }),
      // Only the server can confirm that nothing blocks the splice any more.
      ...(mark.confirmedOverlay && completed && { blocked: null }),
    });
  });
  return change(object, { ...mark, assignments });
}

function changeSnapshot(snapshot: ObjectSnapshot, operation: QueuedOperation): ObjectSnapshot {
  const data = changeData(snapshot.data, operation);
  return data === snapshot.data ? snapshot : change(snapshot, { data });
}

function changeData(data: SnapshotData, operation: QueuedOperation): SnapshotData {
  const { wire } = operation;
  const mark = markOf(operation);
  switch (wire.operationType) {
    case 'KVZ_CHECKLIST':
    case 'LEGACY_KVZ_CHECKLIST':
    case 'MUFFE_CHECKLIST':
      return completeEntry(data, wire.payload.code, wire.payload.completed, mark);
    case 'KVZ_CASSETTES': {
      const { installed } = wire.payload;
      const withEntry = completeEntry(data, 'CASSETTES', installed === data.plannedCassettes, mark);
      return change(withEntry, { ...mark, installedCassettes: installed });
    }
    case 'KVZ_LABEL':
      return change(data, { ...mark, cableLabelInstalled: wire.payload.installed });
    case 'MUFFE_CASSETTES':
      return change(data, { ...mark, installedCassettes: wire.payload.installedCassettes });
    case 'POP_INSTALLATION':
      return change(data, { ...mark, installationCompleted: wire.payload.completed });
    case 'MUFFE_DIRECTION': {
      const { prepared } = wire.payload;
      const works = mapFrozen(data.works ?? [], (work) =>
        work.id === wire.objectId ? change(work, { ...mark, prepared }) : work,
      );
      return change(data, { ...mark, works });
    }
    // `changeObject` and `changeCable` handle splices and cables. The other types change no snapshot.
    case 'SPLICE_START':
    case 'SPLICE_COMPLETE':
    case 'CABLE_MARKER':
    case 'KVZ_LENGTH':
    case 'KVZ_READY':
    case 'COMMENT':
    case 'PHOTO_UPLOAD':
    case 'PHOTO_DELETE':
      return data;
  }
}

function completeEntry(
  data: SnapshotData,
  code: string,
  completed: boolean,
  mark: OverlayMark,
): SnapshotData {
  const entry = data.checklist?.find(({ item, code: ownCode }) => (item?.code ?? ownCode) === code);
  if (!entry) return data;
  const checklist = mapFrozen(data.checklist ?? [], (other) =>
    other === entry ? change(entry, { ...mark, completed }) : other,
  );
  return change(data, { ...mark, checklist });
}

function changeCable(cable: PackageCable, operation: QueuedOperation): PackageCable {
  const { wire } = operation;
  if (wire.operationType !== 'CABLE_MARKER') return cable;
  const mark = markOf(operation);
  const { marker, physicalLabelInstalled } = wire.payload;
  const ends = mapFrozen(cable.ends, (end) =>
    end.id === wire.objectId
      ? change(end, {
          ...mark,
          ...(marker !== undefined && { marker }),
          ...(physicalLabelInstalled !== undefined && { physicalLabelInstalled }),
        })
      : end,
  );
  const length = ends.some((end) => end.markerIssue)
    ? null
    : markerDifference(ends[0]?.marker, ends[1]?.marker);
  return change(cable, {
    ...mark,
    ends,
    ...('cableDrumId' in wire.payload && { cableDrumId: wire.payload.cableDrumId }),
    previewLength: length,
    // The server will calculate the same length. Screens show this one.
    calculatedLength: length,
  });
}

interface OverlayMark {
  readonly local?: true;
  readonly confirmedOverlay?: true;
}

function markOf({ syncStatus, serverResult }: QueuedOperation): OverlayMark {
  return syncStatus === 'SYNCED' && serverResult?.applied ? { confirmedOverlay: true } : { local: true };
}

function change<Whole extends object>(record: Whole, members: Partial<Whole>): Whole {
  return Object.freeze({ ...record, ...members });
}

function mapFrozen<Entry>(entries: Entry[], changeEntry: (entry: Entry, position: number) => Entry): Entry[] {
  const changed = entries.map(changeEntry);
  Object.freeze(changed);
  return changed;
}
