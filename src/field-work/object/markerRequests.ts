import type { PackageCableEnd } from '../../core/contracts/offlinePackage.ts';
import {
  type CableLengthSave,
  listEndChanges,
  type MarkerValues,
} from '../../editing/cables/cableLengthEntry.ts';
import { listMarkerEffects } from '../../offline/packages/listMarkerEffects.ts';
import type { FieldWrite } from '../workspace/FieldWrite.ts';

/** The write for the values read at one end of a cable. */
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

/** The writes for a cable's changed lengths. If only the drum has changed, it is written with the first end. */
export function lengthRequests(save: CableLengthSave<PackageCableEnd>): FieldWrite[] {
  const { endA, markerA, cableDrumId } = save;
  const changes = listEndChanges(save);
  if (changes.length === 0) return [markerRequest(endA, { marker: markerA, cableDrumId })];
  return changes.map(({ end, values }) => markerRequest(end, values));
}
