import type { ListedCable } from '../../../core/contracts/cables.ts';
import { containsText } from '../../../core/display/containsText.ts';
import { nameObject } from '../../../core/display/nameObject.ts';
import { naturalCompare } from '../../../core/display/naturalCompare.ts';

interface Wish {
  readonly search: string;
  /** "length", or else by name. */
  readonly sort: string;
}

/** The cables that a list shows, in its order; those that nobody has measured come before all lengths. */
export function selectCables(cables: readonly ListedCable[], { search, sort }: Wish): ListedCable[] {
  const found = cables.filter((cable) =>
    containsText([nameCable(cable), cable.endA.label, cable.endB.label], search),
  );
  const lengthOf = ({ calculatedLength }: ListedCable) => calculatedLength ?? Number.NEGATIVE_INFINITY;
  return found.sort((a, b) => {
    const [left, right] = sort === 'length' ? [lengthOf(a), lengthOf(b)] : [0, 0];
    if (left !== right) return left < right ? -1 : 1;
    return naturalCompare(nameCable(a), nameCable(b));
  });
}

export function nameCable({ cableDesignation, lineIdentifier }: ListedCable): string {
  return nameObject({ label: cableDesignation || lineIdentifier });
}
