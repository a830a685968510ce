import type {
  FieldPlan,
  PackageCable,
  SnapshotData,
  WorkPackage,
} from '../../core/contracts/offlinePackage.ts';
import type { WorkAssignment, WorkObject } from '../../core/contracts/work.ts';
import type { QueuedOperation, StoredPackage } from '../../offline/offlineTypes.ts';
import { applyPendingOperations } from '../../offline/packages/applyPendingOperations.ts';
import { memoizeByReference } from '../../offline/packages/memoizeByReference.ts';
import { listCablesAt } from './cableEnds.ts';
import { nameHouses } from './nameHouses.ts';
import { readTube, sourceTubeOf, type Tube, targetTubeOf } from './tubes.ts';

/** A splice of an approved plan, as it is stored, without queued changes. */
export interface PlannedSplice {
  readonly assignment: WorkAssignment;
  /** Where the package lists the splice: index of the object, and index in its `assignments`. */
  readonly position: readonly [object: number, splice: number];
  /** The closure or POP where the splice is made. */
  readonly nodeId: string;
  /**
   * Whether signal paths lead through the splice. They do if its kind fits the place: an EVS splice at a POP, any
   * other at a closure.
   */
  readonly isOnPath: boolean;
}

/** A tube that a plan leaves unspliced for later. */
export interface TubeReserve {
  readonly nodeId: string;
  readonly tube: Tube;
  readonly details: FieldPlan['reserves'][number];
}

/** The splices and reserves planned for one tube, at both ends of its cable. */
export interface TubeUse {
  readonly splices: PlannedSplice[];
  readonly reserves: TubeReserve[];
}

interface NetworkIndex {
  readonly splices: readonly PlannedSplice[];
  readonly reserves: readonly TubeReserve[];
  /** By cable id and tube number. Contains every tube that a splice or a reserve mentions. */
  readonly tubes: ReadonlyMap<string, ReadonlyMap<number, TubeUse>>;
  /** By closure id and `tubeKey`: names of the houses to which a tube leads from there. */
  readonly houses: ReadonlyMap<string, ReadonlyMap<string, string>>;
}

/** The network in the device's package, with the queued work applied. */
export interface Network extends NetworkIndex {
  readonly cables: ReadonlyMap<string, PackageCable>;
  readonly findObject: (id: string) => WorkObject | undefined;
  readonly findSnapshot: (id: string) => SnapshotData | undefined;
  readonly readAssignment: (splice: PlannedSplice) => WorkAssignment;
}

/**
 * Returns null without a package, or if it lacks objects or cables. The index of the stored package fits every
 * state of the queue: field work changes neither plans nor where cables lead, and an overlay keeps the order of the
 * records.
 */
export function readNetwork(
  offlinePackage: StoredPackage | null | undefined,
  operations: readonly QueuedOperation[],
): Network | null {
  if (!Array.isArray(offlinePackage?.objects) || !Array.isArray(offlinePackage.cables)) return null;
  const { objectPositions, snapshotPositions, ...index } = indexNetwork(offlinePackage);
  const { objects, snapshots, cables } =
    operations.length > 0 ? applyPendingOperations(offlinePackage, operations) : offlinePackage;
  return {
    ...index,
    cables: indexCables(cables),
    findObject: (id) => objects[objectPositions.get(id) ?? -1],
    findSnapshot: (id) => snapshots[snapshotPositions.get(id) ?? -1]?.data,
    readAssignment: ({ assignment, position: [object, splice] }) =>
      objects[object]?.assignments?.[splice] ?? assignment,
  };
}

const indexNetwork = memoizeByReference(({ objects, snapshots, cables }: WorkPackage) => {
  const objectPositions = indexPositions(objects);
  const splices = listSplices(objects);
  const reserves = snapshots.flatMap(({ id, kind, data }) =>
    (objects[objectPositions.get(id) ?? -1]?.kind ?? kind) === 'Kvz' ? [] : listReserves(id, data),
  );
  return {
    objectPositions,
    snapshotPositions: indexPositions(snapshots),
    splices,
    reserves,
    tubes: indexTubes(splices, reserves),
    houses: indexHouses(objects, snapshots, cables),
  };
});

const indexCables = memoizeByReference(
  (cables: readonly PackageCable[]) => new Map(cables.map((cable) => [cable.id, cable])),
);

function indexPositions(records: readonly { readonly id: string }[]): ReadonlyMap<string, number> {
  return new Map(records.map(({ id }, position) => [id, position]));
}

/** Lists each splice once, even if several objects contain it. */
function listSplices(objects: readonly WorkObject[]): PlannedSplice[] {
  const splices = new Map<string, PlannedSplice>();
  for (const [object, { id, kind, assignments = [] }] of objects.entries()) {
    if (kind === 'Kvz') continue;
    for (const [place, assignment] of assignments.entries()) {
      const isApproved = (assignment.plan?.status ?? 'APPROVED') === 'APPROVED';
      const isOnPath = (assignment.kind === 'POP_EVS_SPLICE') === (kind === 'Pop');
      const known = splices.get(assignment.id);
      if (!isApproved || known?.isOnPath || (known && !isOnPath)) continue;
      // Deleted first, so that the splice moves to the end of the map.
      splices.delete(assignment.id);
      splices.set(assignment.id, {
        assignment,
        position: [object, place],
        nodeId: assignment.offline?.objectId ?? id,
        isOnPath,
      });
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

function indexHouses(
  objects: WorkPackage['objects'],
  snapshots: WorkPackage['snapshots'],
  cables: readonly PackageCable[],
) {
  const dataById = new Map(snapshots.map(({ id, data }) => [id, data]));
  return new Map(
    objects.flatMap(({ id, houseDropDocumentation }) => {
      const drops = houseDropDocumentation ?? dataById.get(id)?.houseDropDocumentation ?? [];
      return drops.length > 0 ? [[id, nameHouses(drops, listCablesAt(cables, id))] as const] : [];
    }),
  );
}
