import { z } from 'zod';
import { metreMarker } from '../../core/contracts/fields.ts';
import { cableEndBySide, type MeteredCableEnd, markerNumber, textOrEmpty } from './cableEnds.ts';

/** A cable of a closure, listed by its direction. */
export interface CableLengthRow<End extends MeteredCableEnd = MeteredCableEnd> {
  /** Id of the cable. */
  readonly id: string;
  readonly directionLabel: string;
  readonly cableName: string;
  readonly rezizCount: number | null;
  readonly cableDrumId: string | null;
  /** Whether a change at one of the ends is only stored on the device so far. */
  readonly hasPendingOffline?: boolean;
  readonly ends: readonly End[];
}

/** The changes to save for a cable. The ends are passed with their current versions. */
export interface CableLengthSave<End extends MeteredCableEnd> {
  readonly cable: CableLengthRow<End>;
  readonly endA: End;
  readonly endB: End;
  readonly markerA: number | null;
  readonly markerB: number | null;
  /** For both ends. Undefined if the user hasn't changed the checkbox, so that each end keeps its own value. */
  readonly labelInstalled?: boolean;
  readonly cableDrumId: string | null;
  readonly endAChanged: boolean;
  readonly endBChanged: boolean;
  readonly drumChanged: boolean;
}

/** The values that users record for a cable. */
export const CableLengthValues = z.object({
  markerA: metreMarker.nullable(),
  markerB: metreMarker.nullable(),
  labelA: z.boolean(),
  labelB: z.boolean(),
  /** Empty if no drum is chosen. */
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

/** Returns what the values change compared to the stored cable; 'incomplete' if the cable lacks an end. */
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

/** The values to write at one end of a cable. */
export type MarkerValues = {
  readonly marker: number | null;
  /** Undefined if the user hasn't changed it. */
  readonly physicalLabelInstalled?: boolean;
  /** Undefined if the drum doesn't change; null removes it. */
  readonly cableDrumId?: string | null;
};

/**
 * Lists the writes for the ends of a cable, in the order of sending. The first one also contains a changed drum.
 * The list is empty if only the drum has changed.
 */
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
