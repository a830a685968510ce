import type { PackageCable, PackageCableEnd } from '../../core/contracts/offlinePackage.ts';
import type { OperationWire } from '../../core/contracts/operations.ts';
import { nameCableFromObject } from '../../core/display/cableLabelFromObject.ts';
import { nameObject } from '../../core/display/nameObject.ts';
import type { QueuedCable, StoredPackage } from '../offlineTypes.ts';
import { cableObjectIds } from '../packages/cableObjectIds.ts';
import { findCableOfEnd } from '../packages/findStoredValues.ts';
import { indexPackage } from '../packages/indexPackage.ts';

/**
 * The cable that an operation measures, prepares, comments on or photographs; undefined if the package lacks it.
 */
export function findCableWork(
  wire: OperationWire,
  stored: StoredPackage | undefined,
): QueuedCable | undefined {
  const work = stored && findWorkPlace(wire, stored);
  if (!work) return undefined;
  const { cable, placeId } = work;
  const { id: cableId, endpoints = [] } = cable;
  const place = [...stored.objects, ...endpoints].find((object) => object?.id === placeId);
  const objectIds = cableObjectIds(cable);
  const cableIds = listCablesBetween(stored, objectIds).map(({ id }) => id);
  return {
    name: nameCableFromObject(cable, placeId ?? '', stored.cables),
    ...(place && { place: { id: place.id, name: nameObject({ kind: '', ...place }) } }),
    objectIds,
    besideIds: cableIds.filter((id) => id !== cableId),
  };
}

/** The only cable that has been added between the same objects since; undefined if there are none or several. */
export function findSuccessor(work: QueuedCable, stored: StoredPackage): PackageCable | undefined {
  const laidSince = listLaidSince(work, stored);
  return laidSince.length === 1 ? laidSince[0] : undefined;
}

/** Cables between the same objects that didn't exist at the time of the work. */
export function listLaidSince(
  { objectIds, besideIds }: QueuedCable,
  stored: StoredPackage,
): readonly PackageCable[] {
  return listCablesBetween(stored, objectIds).filter(({ id }) => !besideIds.includes(id));
}

/** Cables that connect exactly these objects. */
function listCablesBetween(
  { cables }: Pick<StoredPackage, 'cables'>,
  objectIds: readonly string[],
): PackageCable[] {
  return cables.filter((cable) => {
    const ids = cableObjectIds(cable);
    return ids.length === objectIds.length && objectIds.every((id) => ids.includes(id));
  });
}

interface WorkPlace {
  readonly cable: PackageCable;
  /** Id of the object at which the work was done, if the package says so. */
  readonly placeId: string | undefined;
}

function findWorkPlace(wire: OperationWire, stored: StoredPackage): WorkPlace | undefined {
  if (wire.operationType === 'CABLE_MARKER') {
    const cable = findCableOfEnd(stored, wire.objectId);
    const end = cable?.ends.find(({ id }) => id === wire.objectId);
    return cable && { cable, placeId: end && findPlaceOfEnd(cable, end) };
  }
  const directionId = readDirectionId(wire);
  if (directionId === undefined) return undefined;
  const [position = -1] = indexPackage(stored).snapshots.get(directionId) ?? [];
  const closure = stored.snapshots[position];
  const direction = closure?.data.works?.find(({ id }) => id === directionId);
  const cable = stored.cables.find(({ id }) => id === direction?.connectionId);
  return cable && { cable, placeId: closure?.id };
}

/** Id of the object at an end of a cable, if the package says so. */
function findPlaceOfEnd({ endpoints }: PackageCable, { side }: PackageCableEnd): string | undefined {
  return endpoints?.[side === 'A' ? 0 : 1]?.id;
}

function readDirectionId({ operationType, objectId, payload }: OperationWire): string | undefined {
  switch (operationType) {
    case 'MUFFE_DIRECTION':
      return objectId;
    case 'COMMENT':
      return payload.workId;
    case 'PHOTO_UPLOAD':
      return payload.scope.type === 'MUFFE_DIRECTION' ? payload.scope.workId : undefined;
    default:
      return undefined;
  }
}
