import { apiPath } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { LocationType } from '../../core/contracts/enumerations.ts';
import type { CoordinatesInput } from '../../core/contracts/mapModel.ts';

/** A record with a place of its own; a closure's is that of its manhole. */
export interface PlacedObject {
  readonly projectId: string;
  readonly kind: Capitalize<Lowercase<LocationType>>;
  readonly objectId: string;
}

/** The write that puts an object on the map, or takes it off. */
export function writeCoordinates({ projectId, kind, objectId }: PlacedObject, input: CoordinatesInput) {
  const path = apiPath`/projects/${projectId}/map/coordinates/${kind}/${objectId}`;
  return serverWrite<CoordinatesInput>('PATCH', path, input);
}
