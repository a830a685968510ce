import type { ImportCable } from '../../src/core/contracts/importModel.ts';
import { nameTube } from '../../src/core/display/nameTube.ts';
import type { RowPlace } from '../records/workbookChanges.ts';

/** A tube that a row of SpliceMap or EVSSpliceMap names. */
export interface Tube {
  readonly cable: ImportCable;
  readonly number: number;
}

/** A row that splices tubes or keeps them in reserve. */
export interface SplicePlace extends RowPlace {
  readonly sheet: 'SpliceMap' | 'EVSSpliceMap';
}

export function isSplicePlace(place: RowPlace): place is SplicePlace {
  return place.sheet === 'SpliceMap' || place.sheet === 'EVSSpliceMap';
}

export function keyOfTube({ cable, number }: Tube): string {
  return `${cable.key}#${number}`;
}

/** Returns the name of one or more tubes of a cable: "HK-Bd 1–3". */
export function nameTubesOf(
  cable: Pick<ImportCable, 'endA' | 'endB'> | undefined,
  numbers: number | string,
): string {
  const keyOf = (kind: string) => [cable?.endA, cable?.endB].find((end) => end?.kind === kind)?.key ?? null;
  return nameTube(numbers, cable && { kvzId: keyOf('KVZ'), popId: keyOf('POP') });
}
