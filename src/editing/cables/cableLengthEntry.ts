import { z } from 'zod';
import { metreMarker } from '../../core/contracts/fields.ts';
import { cableEndBySide, type MeteredCableEnd, markerNumber, textOrEmpty } from './cableEnds.ts';

/** A cable of a closure, seen as one of its directions. */
export interface CableLengthRow<End extends MeteredCableEnd = MeteredCableEnd> {
  /** The cable's. */
  readonly id: string;
  readonly directionLabel: string;
  readonly cableName: string;
  readonly rezizCount: number | null;
  readonly cableDrumId: string | null;
  /** What was entered for one of its ends is still on the device only. */
  readonly hasPendingOffline?: boolean;
  readonly ends: readonly End[];
}

/** What to save of a cable. The ends come in their current versions. */
export interface CableLengthSave<End extends MeteredCableEnd> {
  readonly cable: CableLengthRow<End>;
  readonly endA: End;
  readonly endB: End;
  readonly markerA: number | null;
  readonly markerB: number | null;
  /** For both ends; absent when nobody touched the box: each end then keeps its own flag. */
  readonly labelInstalled?: boolean;
  readonly cableDrumId: string | null;
  readonly endAChanged: boolean;
  readonly endBChanged: boolean;
  readonly drumChanged: boolean;
}

/** What is recorded of a cable. */
export const CableLengthValues = z.object({
  markerA: metreMarker.nullable(),
  markerB: metreMarker.nullable(),
  labelA: z.boolean(),
  labelB: z.boolean(),
  /** Empty for none. */
  drumId: z.string(),
});
export type CableLengthValues = z.infer<typeof CableLengthValues>;

export function readCableLength(cable: CableLengthRow): CableLengthValues {
  const [a, b] = [cableEndBySide(cable, 'A'), cableEndBySide(cable, 'B')];
  return {
    markerA: a ? markerNumber(a) : null,
    markerB: b ? markerNumber(b) : null,
    labelA: a?.physicalLabelInstalled ?? false,
    labelB: b?.physicalLabelInstalled ?? false,
    drumId: textOrEmpty(cable.cableDrumId),
  };
}

/** What the values change in the cable as it is now. */
export function prepareCableLengthSave<End extends MeteredCableEnd>(
  values: CableLengthValues,
  cable: CableLengthRow<End>,
): CableLengthSave<End> | 'unchanged' | 'incomplete' {
  const endA = cableEndBySide(cable, 'A');
  const endB = cableEndBySide(cable, 'B');
  if (!endA || !endB) return 'incomplete';

  const stored = readCableLength(cable);
  const isLabelChanged = values.labelA !== stored.labelA || values.labelB !== stored.labelB;
  const endAChanged = values.markerA !== stored.markerA || values.labelA !== stored.labelA;
  const endBChanged = values.markerB !== stored.markerB || values.labelB !== stored.labelB;
  const drumChanged = values.drumId !== stored.drumId;
  if (!endAChanged && !endBChanged && !drumChanged) return 'unchanged';
  return {
    cable,
    endA,
    endB,
    markerA: values.markerA,
    markerB: values.markerB,
    ...(isLabelChanged && { labelInstalled: values.labelA }),
    cableDrumId: values.drumId || null,
    endAChanged,
    endBChanged,
    drumChanged,
  };
}

/** What is written at one end of a cable. */
export type MarkerValues = {
  readonly marker: number | null;
  /** Absent where nobody touched it. */
  readonly physicalLabelInstalled?: boolean;
  /** Absent unless the drum is set or, with null, taken away. */
  readonly cableDrumId?: string | null;
};

/** What a save writes at the ends, one after the other. A new drum travels with the first of them. */
export function listEndChanges<End extends MeteredCableEnd>(save: CableLengthSave<End>) {
  const { endA, endB, markerA, markerB, endAChanged, endBChanged, drumChanged, cableDrumId } = save;
  const label = save.labelInstalled === undefined ? {} : { physicalLabelInstalled: save.labelInstalled };
  const changes = [
    ...(endAChanged ? [{ end: endA, marker: markerA }] : []),
    ...(endBChanged ? [{ end: endB, marker: markerB }] : []),
  ];
  return changes.map(({ end, marker }, index): { readonly end: End; readonly values: MarkerValues } => ({
    end,
    values: { marker, ...label, ...(drumChanged && index === 0 && { cableDrumId }) },
  }));
}
