/*
 * Builds a project's map from the package stored on the device. Each object is joined by its id
 * with its snapshot and its newest comments, and then converted by the function for its kind. An
 * object's own values come before those of the snapshot, and defaults fill what both lack.
 * `countPlaces` and `hasCoordinates` are shared with the code that merges, filters and exports
 * maps, so that they agree on which objects have a place.
 */
import type { MapModel, MapObject } from '../../core/contracts/mapModel.ts';
import type { OfflinePackage, SnapshotData } from '../../core/contracts/offlinePackage.ts';
import type { WorkObject } from '../../core/contracts/work.ts';
import { objectState } from '../../offline/work/objectState.ts';

type MapComments = MapObject['comments'];
/**
 * Both fields may be absent or null, so work objects, snapshots, manholes and map objects can be
 * passed alike.
 */
interface Place {
  readonly latitude?: number | null;
  readonly longitude?: number | null;
}

const commentsShown = 3;

/** Creates the map from a stored package, in the same form as the server's map. */
export function mapModelFromPackage(offlinePackage: OfflinePackage): MapModel {
  const { project, snapshots } = offlinePackage;
  const dataById = new Map(snapshots.map(({ id, data }) => [id, data]));
  const commentsById = newestComments(offlinePackage);
  // An object without a snapshot is kept: the empty data gives it version 0 and leaves it with its
  // own values.
  const objects = offlinePackage.objects.map((object) =>
    placeOnMap(object, dataById.get(object.id) ?? {}, commentsById.get(object.id) ?? []),
  );
  return {
    project: {
      id: project.id,
      name: project.name ?? '',
      locality: project.locality ?? '',
      status: project.status ?? 'ACTIVE',
    },
    counts: countPlaces(objects),
    objects,
  };
}

export function countPlaces(objects: readonly MapObject[]): MapModel['counts'] {
  const geocodedObjects = objects.filter(hasCoordinates).length;
  return {
    totalObjects: objects.length,
    geocodedObjects,
    missingCoordinatesObjects: objects.length - geocodedObjects,
  };
}

/**
 * `Number.isFinite` doesn't convert its argument, so null, undefined and `NaN` are rejected while
 * 0 is accepted. Both coordinates are required.
 */
export function hasCoordinates({ latitude, longitude }: Place): boolean {
  return Number.isFinite(latitude) && Number.isFinite(longitude);
}

/**
 * Sorts once for the whole package and then deals the comments out to their objects. Comparing the
 * texts gives the order in time as long as they share one ISO format. A comment without a date
 * sorts last.
 */
function newestComments({ comments }: OfflinePackage): ReadonlyMap<string, MapComments> {
  const commentsById = new Map<string, MapComments>();
  const newestFirst = comments.toSorted((a, b) => (b.createdAt ?? '').localeCompare(a.createdAt ?? ''));
  for (const { id, objectId, text, createdAt, author } of newestFirst) {
    const shown = commentsById.get(objectId ?? '') ?? [];
    // Goes on instead of stopping, since older comments may belong to objects that still have
    // fewer than three.
    if (shown.length === commentsShown) continue;
    const comment = { id, text, createdAt: createdAt ?? '', authorName: author?.name ?? '' };
    commentsById.set(objectId ?? '', [...shown, comment]);
  }
  return commentsById;
}

function placeOnMap(object: WorkObject, data: SnapshotData, comments: MapComments): MapObject {
  if (object.kind === 'Pop') return popOnMap(object, data, comments);
  if (object.kind === 'Muffe') return muffeOnMap(object, data, comments);
  return kvzOnMap(object, data, comments);
}

/**
 * The status depends only on the installation flag, so a PoP is either completed or not started.
 */
function popOnMap(object: WorkObject, data: SnapshotData, comments: MapComments): MapObject {
  const installationComplete = Boolean(object.installationComplete);
  return {
    kind: 'Pop',
    id: object.id,
    coordKind: 'Pop',
    coordTargetId: object.id,
    label: object.label,
    designation: object.label,
    physicalType: data.physicalType ?? 'POP',
    address: object.address ?? '',
    ...coordinatesOf(object, data),
    status: installationComplete ? 'COMPLETED' : 'NOT_STARTED',
    installationComplete,
    version: data.version ?? 0,
    comments,
  };
}

/**
 * The position and both versions are the manhole's, since that is the record whose coordinates are
 * changed. An empty address of the closure also gives way to the manhole's, hence `||` there
 * instead of `??`.
 */
function muffeOnMap(object: WorkObject, data: SnapshotData, comments: MapComments): MapObject {
  const schacht = data.schacht ?? {};
  // The snapshot may contain the whole manhole or just its id.
  const schachtId = schacht.id ?? data.schachtId;
  return {
    kind: 'Muffe',
    id: object.id,
    coordKind: 'Schacht',
    coordTargetId: schachtId ?? object.id,
    schachtId,
    schachtNumber: schacht.number,
    label: object.label,
    designation: object.label,
    address: object.address || schacht.address || '',
    ...coordinatesOf(object, schacht),
    status: objectState(object, data),
    version: schacht.version ?? 0,
    schachtVersion: schacht.version ?? 0,
    comments,
  };
}

/**
 * The label also serves as the cabinet's number. Cassette counts stay undefined if neither source
 * has them, and the export then leaves out their line.
 */
function kvzOnMap(object: WorkObject, data: SnapshotData, comments: MapComments): MapObject {
  return {
    kind: 'Kvz',
    id: object.id,
    coordKind: 'Kvz',
    coordTargetId: object.id,
    label: object.label,
    number: object.label,
    address: object.address ?? '',
    ...coordinatesOf(object, data),
    status: objectState(object, data),
    plannedCassettes: object.plannedCassettes ?? data.plannedCassettes,
    installedCassettes: object.installedCassettes ?? data.installedCassettes,
    version: data.version ?? 0,
    comments,
  };
}

/**
 * `??` keeps a coordinate of 0, which `||` would replace by the other source's value. What neither
 * source knows becomes null: a latitude of 52 alone gives 52 and null.
 */
function coordinatesOf(own: Place, other: Place) {
  return {
    latitude: own.latitude ?? other.latitude ?? null,
    longitude: own.longitude ?? other.longitude ?? null,
  };
}
