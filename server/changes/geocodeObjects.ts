/*
 * Turns the addresses of map objects into coordinates and reports how many objects were updated,
 * skipped or failed. Objects that already have coordinates are skipped unless `overwriteExisting`
 * is set. A failed lookup is collected with its reason, and the loop goes on with the next object.
 */
import { LocationType } from '../../src/core/contracts/enumerations.ts';
import type { GeocodeInput, GeocodeResult, MapObject } from '../../src/core/contracts/mapModel.ts';
import { hasCoordinates } from '../../src/views/map/mapModelFromPackage.ts';
import type { Change } from '../Change.ts';
import { findAddress } from '../records/findAddress.ts';
import type { ProjectRecord } from '../records/project.ts';
import { changeCoordinates } from './changeCoordinates.ts';

/**
 * Looks up the coordinates of objects on the map. Muffen share those of their Schacht, which is changed only once.
 */
export function geocodeObjects(
  project: ProjectRecord,
  objects: readonly MapObject[],
  change: Change,
  { overwriteExisting }: GeocodeInput,
): GeocodeResult {
  const wanted = objects.filter((object) => overwriteExisting || !hasCoordinates(object));
  const failed: GeocodeResult['failed'] = [];
  const placedIds = new Set<string>();
  for (const { kind, id, label, address, coordKind, coordTargetId, version } of wanted) {
    const place = findAddress(address);
    if (place === undefined) {
      const reason = address === '' ? 'Keine Adresse hinterlegt' : 'Adresse nicht gefunden';
      failed.push({ kind, id, label, address, reason });
    } else if (!placedIds.has(coordTargetId)) {
      // Marked only after an address was found, so a failed object doesn't keep another with the
      // same target from placing it.
      placedIds.add(coordTargetId);
      const type = LocationType.parse(coordKind.toUpperCase());
      changeCoordinates(project, type, coordTargetId, change, { ...place, version });
    }
  }
  // Counts objects, not writes: two Muffen of one Schacht count as 2 updated after a single
  // change.
  return {
    updated: wanted.length - failed.length,
    skipped: objects.length - wanted.length,
    failed,
  };
}
