import type { PackageDrum } from '../../core/contracts/offlinePackage.ts';
import { naturalCompare } from '../../core/display/naturalCompare.ts';

export type OfferedDrum = Pick<
  PackageDrum,
  'id' | 'drumNumber' | 'rezizCount' | 'status' | 'remainingMeters'
>;

/** Whether a cable can be laid from the drum. True if the device's copy of the drum has no status. */
export function isDrumInUse({ status }: Partial<Pick<PackageDrum, 'status'>>): boolean {
  return status === undefined || status === 'ACTIVE';
}

/**
 * Returns the drums in use. Those with the wanted number of fibres come first, then those with the most cable left.
 */
export function sortCableDrums(drums: readonly OfferedDrum[], rezizCount: number | null): OfferedDrum[] {
  const isOther = (drum: OfferedDrum) => Number(rezizCount !== null && drum.rezizCount !== rezizCount);
  return drums
    .filter(isDrumInUse)
    .sort(
      (a, b) =>
        isOther(a) - isOther(b) ||
        b.remainingMeters - a.remainingMeters ||
        naturalCompare(a.drumNumber, b.drumNumber),
    );
}
