/*
 * Writes new coordinates to a Schacht, KVz or POP and logs the change. An id without a matching
 * place is refused before anything is written.
 */
import type { EntityKind, LocationType } from '../../src/core/contracts/enumerations.ts';
import type { CoordinatesInput } from '../../src/core/contracts/mapModel.ts';
import type { Change } from '../Change.ts';
import { found, nextVersion } from '../Refusal.ts';
import { findPlace } from '../records/findPlace.ts';
import type { ProjectRecord } from '../records/project.ts';
import { logActivity } from './logActivity.ts';
import { writeFields } from './writeFields.ts';

/**
 * Maps location types to the kinds used in the log. A new location type without an entry here
 * fails to compile. For KVZ, the log gets the action KVZ_UPDATED and the kind Kvz.
 */
const kinds = { SCHACHT: 'Schacht', KVZ: 'Kvz', POP: 'Pop' } as const satisfies Record<
  LocationType,
  EntityKind
>;

/** Moves an object on the map. The Muffen in a Schacht move with it. */
export function changeCoordinates(
  project: ProjectRecord,
  type: LocationType,
  id: string,
  change: Change,
  { version, latitude, longitude }: Omit<CoordinatesInput, 'source'>,
): void {
  const place = found(findPlace(project, type, id));
  place.version = nextVersion(place.version, version);
  const changes = writeFields(place, change, { latitude, longitude });
  logActivity(project, change, `${type}_UPDATED`, kinds[type], id, changes);
}
