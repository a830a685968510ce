import type {
  FieldPlan,
  PackageCable,
  SnapshotData,
  WorkPackage,
} from '../../core/contracts/offlinePackage.ts';
import type { WorkAssignment, WorkObject } from '../../core/contracts/work.ts';
import type { QueuedOperation, StoredPackage } from '../../offline/offlineTypes.ts';
import { applyPendingOperations } from '../../offline/packages/applyPendingOperations.ts';
import { oncePerObject } from '../../offline/packages/oncePerObject.ts';
import { readTube, sourceTubeOf, type Tube, targetTubeOf } from './tubes.ts';

/** A splice that no draft or replaced plan holds. */
export interface PlannedSplice {
  readonly assignment: WorkAssignment;
  /** The closure or POP where it is made. */
  readonly nodeId: string;
  /** A signal path leads through it: it is of the kind that its place makes. */
  readonly isOnPath: boolean;
}

/** A tube that a plan leaves unspliced for later. */
export interface TubeReserve {
  readonly nodeId: string;
  readonly tube: Tube;
  readonly details: FieldPlan['reserves'][number];
}

/** What is planned for one tube, at either end of its cable. */
export interface TubeUse {
  readonly splices: PlannedSplice[];
  readonly reserves: TubeReserve[];
}

export interface NetworkIndex {
  readonly objects: ReadonlyMap<string, WorkObject>;
  readonly snapshots: ReadonlyMap<string, SnapshotData>;
  readonly cables: ReadonlyMap<string, PackageCable>;
  readonly splices: readonly PlannedSplice[];
  readonly reserves: readonly TubeReserve[];
  /** By cable and tube number: every tube that a splice or a reserve names. */
  readonly tubes: ReadonlyMap<string, ReadonlyMap<number, TubeUse>>;
}

/** The network as the device knows it, queued changes included; null without a whole package. */
export function readNetwork(
  offlinePackage: StoredPackage | null | undefined,
  operations: readonly QueuedOperation[],
): NetworkIndex | null {
  if (!Array.isArray(offlinePackage?.objects) || !Array.isArray(offlinePackage.cables)) return null;
  return indexNetwork(
    operations.length > 0 ? applyPendingOperations(offlinePackage, operations) : offlinePackage,
  );
}

const indexNetwork = oncePerObject(({ objects, snapshots, cables }: WorkPackage): NetworkIndex => {
  const objectsById = new Map(objects.map((object) => [object.id, object]));
  const splices = listSplices(objects);
  const reserves = snapshots.flatMap(({ id, kind, data }) =>
    (objectsById.get(id)?.kind ?? kind) === 'Kvz' ? [] : listReserves(id, data),
  );
  return {
    objects: objectsById,
    snapshots: new Map(snapshots.map(({ id, data }) => [id, data])),
    cables: new Map(cables.map((cable) => [cable.id, cable])),
    splices,
    reserves,
    tubes: indexTubes(splices, reserves),
  };
});

/** Each splice once, also where several objects list it. */
function listSplices(objects: readonly WorkObject[]): PlannedSplice[] {
  const splices = new Map<string, PlannedSplice>();
  for (const { id, kind, assignments = [] } of objects) {
    if (kind === 'Kvz') continue;
    for (const assignment of assignments) {
      const isApproved = (assignment.plan?.status ?? 'APPROVED') === 'APPROVED';
      const isOnPath = (assignment.kind === 'POP_EVS_SPLICE') === (kind === 'Pop');
      const known = splices.get(assignment.id);
      if (!isApproved || known?.isOnPath || (known && !isOnPath)) continue;
      // Deleted first, so that it takes its place in the order.
      splices.delete(assignment.id);
      splices.set(assignment.id, { assignment, nodeId: assignment.offline?.objectId ?? id, isOnPath });
    }
  }
  return [...splices.values()];
}

function listReserves(nodeId: string, { fieldPlan }: SnapshotData): TubeReserve[] {
  return (fieldPlan?.reserves ?? []).flatMap((details) => {
    const tube = readTube(details.connectionId, details.number);
    return tube ? [{ nodeId, tube, details }] : [];
  });
}

function indexTubes(splices: readonly PlannedSplice[], reserves: readonly TubeReserve[]) {
  const tubes = new Map<string, Map<number, TubeUse>>();
  const entryOf = ({ cableId, number }: Tube): TubeUse => {
    const ofCable = tubes.get(cableId) ?? new Map<number, TubeUse>();
    const use = ofCable.get(number) ?? { splices: [], reserves: [] };
    tubes.set(cableId, ofCable.set(number, use));
    return use;
  };
  for (const splice of splices) {
    for (const tube of [sourceTubeOf(splice.assignment), targetTubeOf(splice.assignment)]) {
      if (tube) entryOf(tube).splices.push(splice);
    }
  }
  for (const reserve of reserves) entryOf(reserve.tube).reserves.push(reserve);
  return tubes;
}
