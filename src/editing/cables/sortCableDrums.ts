import type { PackageDrum } from '../../core/contracts/offlinePackage.ts';
import { naturalCompare } from '../../core/display/naturalCompare.ts';

export type OfferedDrum = Pick<
  PackageDrum,
  'id' | 'drumNumber' | 'rezizCount' | 'status' | 'remainingMeters'
>;

/** The drums in use: first those with the wanted number of fibres, then the fullest. */
export function sortCableDrums(drums: readonly OfferedDrum[], rezizCount: number | null): OfferedDrum[] {
  const isOther = (drum: OfferedDrum) => Number(rezizCount !== null && drum.rezizCount !== rezizCount);
  return drums
    .filter(({ status }) => status === 'ACTIVE')
    .sort(
      (a, b) =>
        isOther(a) - isOther(b) ||
        b.remainingMeters - a.remainingMeters ||
        naturalCompare(a.drumNumber, b.drumNumber),
    );
}
