import type { CableDrum, RezizCountStock } from '../../core/contracts/materials.ts';
import type { PackageDrum } from '../../core/contracts/offlinePackage.ts';
import { isDrumInUse } from '../../editing/cables/sortCableDrums.ts';
import type { StoredPackage } from '../../offline/offlineTypes.ts';

export type StockLevel = 'overdrawn' | 'low' | 'normal';

// Limit for the total length left on all drums with the same number of fibres. For a single drum, the server
// reports whether it is low.
const LOW_METRES = 150;

export function levelOfDrum({ isOverdrawn, isLowStock }: CableDrum): StockLevel {
  if (isOverdrawn) return 'overdrawn';
  return isLowStock ? 'low' : 'normal';
}

export function levelOfRezizCount({ remainingMeters }: RezizCountStock): StockLevel {
  if (remainingMeters < 0) return 'overdrawn';
  return remainingMeters <= LOW_METRES ? 'low' : 'normal';
}

/** How much of a drum has been used, as a whole percentage. */
export function usedShare({ initialMeters, usedMeters }: CableDrum): number {
  if (initialMeters <= 0) return 0;
  return Math.min(100, Math.max(0, Math.round((usedMeters / initialMeters) * 100)));
}

type DrumSource = Pick<StoredPackage, 'issuedAt' | 'serverProgressAt' | 'cableDrums'>;

/** Returns the drums in use that the device knows. If several packages contain a drum, the newest one counts. */
export function listHeldDrums(packages: readonly DrumSource[]): PackageDrum[] {
  const renewedAt = ({ serverProgressAt, issuedAt }: DrumSource) => Date.parse(serverProgressAt ?? issuedAt);
  const newestFirst = packages.toSorted((a, b) => renewedAt(b) - renewedAt(a));
  const drums = new Map<string, PackageDrum>();
  for (const drum of newestFirst.flatMap(({ cableDrums = [] }) => cableDrums)) {
    if (!drums.has(drum.id)) drums.set(drum.id, drum);
  }
  return [...drums.values()].filter(isDrumInUse);
}
