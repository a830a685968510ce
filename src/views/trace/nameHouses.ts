import type { HouseDrop } from '../../core/contracts/houseDrop.ts';
import { type KnownCable, readCableName } from '../../core/display/cableTwins.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { tubeKey } from './tubes.ts';

/**
 * Returns the houses to which tubes of a closure lead, by `tubeKey`. Their documentation only contains the cable's
 * name, which may be outdated. If the closure has a single cable, it is meant whatever the name.
 */
export function nameHouses(
  drops: readonly HouseDrop[],
  cables: readonly KnownCable[],
): ReadonlyMap<string, string> {
  const houses = new Map<string, string>();
  for (const { sourceCable, sourceTube, targetLabel } of drops) {
    const named = cables.filter((cable) => readCableName(cable) === cleanLabel(sourceCable, ''));
    const [cable, twin] = cables.length === 1 ? cables : named;
    if (!cable || twin || !targetLabel) continue;
    const key = tubeKey({ cableId: cable.id, number: sourceTube });
    houses.set(key, [houses.get(key) ?? [], targetLabel].flat().join(', '));
  }
  return houses;
}
