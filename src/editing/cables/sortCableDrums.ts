import type { PackageDrum } from '../../core/contracts/offlinePackage.ts';
import { naturalCompare } from '../../core/display/naturalCompare.ts';

export type OfferedDrum = Pick<
  PackageDrum,
  'id' | 'drumNumber' | 'rezizCount' | 'status' | 'remainingMeters'
>;

/** Whether cable can be laid from a drum; a device may not know its state. */
export function isDrumInUse({ status }: Pick<PackageDrum, 'status'>): boolean {
  return status !== 'EMPTY' && status !== 'RETURNED';
}

/** The drums in use: first those with the wanted number of fibres, then the fullest. */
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
