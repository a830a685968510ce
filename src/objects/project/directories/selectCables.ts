import type { ListedCable } from '../../../core/contracts/cables.ts';
import { containsText } from '../../../core/display/containsText.ts';
import { isMarkOf } from '../../../core/display/formatCableMark.ts';
import { nameCableBesideEnds } from '../../../core/display/nameCable.ts';
import { compareNames } from '../../../core/display/naturalCompare.ts';

interface Wish {
  readonly search: string;
  /** "length"; any other value sorts by name. */
  readonly sort: string;
}

export interface NamedCable extends ListedCable {
  readonly name: string;
}

/** Filters and sorts the cables of a list. When sorted by length, cables without a length come first. */
export function selectCables(cables: readonly ListedCable[], { search, sort }: Wish): NamedCable[] {
  const named = cables.map((cable) => ({ ...cable, name: nameCableBesideEnds(cable, cables) }));
  const found = named.filter(
    ({ id, name, endA, endB }) =>
      containsText([name, endA.label, endB.label], search) || isMarkOf(search, id),
  );
  const lengthOf = ({ calculatedLength }: ListedCable) => calculatedLength ?? Number.NEGATIVE_INFINITY;
  return found.sort((a, b) => {
    const [left, right] = sort === 'length' ? [lengthOf(a), lengthOf(b)] : [0, 0];
    if (left !== right) return left < right ? -1 : 1;
    return compareNames(a, b);
  });
}
