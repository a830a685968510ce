import type { PackageCableEnd } from '../../core/contracts/offlinePackage.ts';
import {
  type CableLengthSave,
  listEndChanges,
  type MarkerValues,
} from '../../editing/cables/cableLengthEntry.ts';
import { listMarkerEffects } from '../../offline/packages/listMarkerEffects.ts';
import type { FieldWrite } from '../workspace/FieldWrite.ts';

/** Writes what was read at one end of a cable. */
export function markerRequest(end: PackageCableEnd, values: MarkerValues): FieldWrite {
  return {
    operationType: 'CABLE_MARKER',
    objectId: end.id,
    objectType: 'CableEnd',
    payload: values,
    baseVersion: end.version,
    effects: listMarkerEffects(end),
  };
}

/** What the length bar has to write. A new drum alone is written at the first end. */
export function lengthRequests(save: CableLengthSave<PackageCableEnd>): FieldWrite[] {
  const { endA, markerA, cableDrumId } = save;
  const changes = listEndChanges(save);
  if (changes.length === 0) return [markerRequest(endA, { marker: markerA, cableDrumId })];
  return changes.map(({ end, values }) => markerRequest(end, values));
}
