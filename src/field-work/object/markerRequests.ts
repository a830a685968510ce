import type { PackageCableEnd } from '../../core/contracts/offlinePackage.ts';
import type { CableLengthSave } from '../../editing/cableLengthEntry.ts';
import type { FieldWrite } from '../workspace/FieldWrite.ts';

type MarkerValues = {
  readonly marker: number | null;
  /** Absent where nobody touched it. */
  readonly physicalLabelInstalled?: boolean;
  /** Absent unless the drum is set or, with null, taken away. */
  readonly cableDrumId?: string | null;
};

/** Writes what was read at one end of a cable. */
export function markerRequest(end: PackageCableEnd, values: MarkerValues): FieldWrite {
  const { affectedWork } = end;
  return {
    operationType: 'CABLE_MARKER',
    objectId: end.id,
    objectType: 'CableEnd',
    payload: values,
    baseVersion: end.version,
    // A marker counts as a change of the closure's direction, too.
    effects: affectedWork
      ? [{ resource: `${affectedWork.id}|MUFFE_DIRECTION`, baseVersion: affectedWork.version, delta: 1 }]
      : [],
  };
}

/** What the length bar has to write, one after the other. A new drum travels with the first end that goes. */
export function lengthRequests(save: CableLengthSave<PackageCableEnd>): FieldWrite[] {
  const { endA, endB, markerA, markerB, endAChanged, endBChanged, drumChanged, cableDrumId } = save;
  const label = save.labelInstalled === undefined ? {} : { physicalLabelInstalled: save.labelInstalled };
  const drum = drumChanged ? { cableDrumId } : {};
  const isDrumWithA = endAChanged || !endBChanged;
  return [
    ...(endAChanged || (drumChanged && isDrumWithA)
      ? [markerRequest(endA, { marker: markerA, ...label, ...drum })]
      : []),
    ...(endBChanged
      ? [markerRequest(endB, { marker: markerB, ...label, ...(isDrumWithA ? {} : drum) })]
      : []),
  ];
}
