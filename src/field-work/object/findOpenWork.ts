import type { ObjectSnapshot, PackageCable } from '../../core/contracts/offlinePackage.ts';
import type { WorkAssignment, WorkObject } from '../../core/contracts/work.ts';
import type { StoredPackage } from '../../offline/offlineTypes.ts';
import { cableObjectIds } from '../../offline/packages/cableObjectIds.ts';

/** The ids in a URL: of an object, or of a cable or splice at an object. */
export interface WorkIds {
  readonly objectId?: string;
  readonly cableId?: string;
  readonly assignmentId?: string;
}

export interface OpenWork {
  readonly object: WorkObject;
  readonly snapshot: ObjectSnapshot['data'];
  readonly cable?: PackageCable;
  /** The objects at which the cable is worked on; an empty list without a cable. */
  readonly places: readonly WorkObject[];
  readonly assignment?: WorkAssignment;
}

/**
 * Finds the object in a package. For a cable or splice, this is the object at which it is worked on. Returns undefined
 * if the package lacks any of them. `begunWith` is the package with which unsaved input was begun: if the office has
 * moved the cable since, the input still belongs to the object at its former end. If that object was removed, too,
 * nothing can be delivered to it, so the input belongs to the new end.
 */
export function findOpenWork(stored: StoredPackage, ids: WorkIds, begunWith = stored): OpenWork | undefined {
  const { objects, snapshots, cables } = stored;
  const cable = cables.find(({ id }) => id === ids.cableId);
  const isAsked = ({ id }: WorkAssignment) => id === ids.assignmentId;
  const owner = objects.find(({ assignments }) => assignments?.some(isAsked));
  const assignment = owner?.assignments?.find(isAsked);
  if ((ids.cableId && !cable) || (ids.assignmentId && !assignment)) return undefined;
  const former = listPlaces(begunWith, ids.cableId);
  const begunAt = former.find(({ id }) => id === ids.objectId) ?? former[0];
  const isThere = objects.some(({ id }) => id === begunAt?.id);
  // If the cable still ends there, the package may only lack the object until the next download.
  const isReplaced = begunAt && !isThere && cable && !cableObjectIds(cable).includes(begunAt.id);
  const places = isReplaced ? listPlaces(stored, ids.cableId) : former;
  const isNew = ({ id }: WorkObject) => former.every((one) => one.id !== id);
  const place = isReplaced ? places.find(isNew) : begunAt;
  const objectId = begunAt ? place?.id : (ids.objectId ?? assignment?.offline?.objectId ?? owner?.id);
  const object = objects.find(({ id }) => id === objectId);
  const snapshot = snapshots.find(({ id }) => id === objectId);
  return object && snapshot && { object, snapshot: snapshot.data, cable, places, assignment };
}

/** The objects at which a cable is worked on; an empty list if the package lacks the cable. */
function listPlaces({ objects, cables }: StoredPackage, cableId: string | undefined): WorkObject[] {
  const cable = cables.find(({ id }) => id === cableId);
  const ids = cable ? cableObjectIds(cable) : [];
  return objects.filter(({ id }) => ids.includes(id));
}
