import { apiPath } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { LocationType } from '../../core/contracts/enumerations.ts';
import type { CoordinatesInput } from '../../core/contracts/mapModel.ts';
import { Schacht } from '../../core/contracts/schacht.ts';
import { editPath } from '../../editing/dialog/editObject.ts';
import { mapQuery } from './mapQuery.ts';

/** A record that has its own coordinates. A closure has those of its manhole. */
export interface PlacedObject {
  readonly projectId: string;
  readonly kind: Capitalize<Lowercase<LocationType>>;
  readonly objectId: string;
}

/** Creates the write that sets or removes an object's coordinates. */
export function writeCoordinates({ projectId, kind, objectId }: PlacedObject, input: CoordinatesInput) {
  const path = apiPath`/projects/${projectId}/map/coordinates/${kind}/${objectId}`;
  return serverWrite<CoordinatesInput>('PATCH', path, input, searchPlace({ projectId, kind, objectId }), {
    versionOf: recordPath({ projectId, kind, objectId }),
  });
}

/**
 * Returns the path under which the record's other form saves it: the cabinet's form, or else the edit dialog. As
 * `versionOf`, it prevents the user's own save there from causing a conflict here.
 */
function recordPath({ projectId, kind, objectId }: PlacedObject) {
  return kind === 'Kvz'
    ? apiPath`/projects/${projectId}/kvz/${objectId}`
    : editPath({ projectId, kind, id: objectId });
}

/**
 * After a lost answer, checks whether the server has stored the coordinates. A manhole is read directly, since the
 * map only contains manholes with a closure.
 */
function searchPlace({ projectId, kind, objectId }: PlacedObject) {
  if (kind === 'Schacht') {
    const path = apiPath`/projects/${projectId}/schachts/${objectId}`;
    return searchChange(readQuery(queryKeys.schachtPlace(projectId, objectId), path, Place));
  }
  return searchChange(mapQuery(projectId), ({ objects }) =>
    objects.find(({ coordKind, coordTargetId }) => coordKind === kind && coordTargetId === objectId),
  );
}

const Place = Schacht.pick({ latitude: true, longitude: true });
