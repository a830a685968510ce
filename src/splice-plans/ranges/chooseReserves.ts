import type { CableTube } from '../../core/contracts/cables.ts';
import { parseGroupRange, rangeError } from '../parseGroupRange.ts';
import { isFree } from '../planTubes.ts';
import { highestNumber } from './planningContext.ts';

const MOST_RESERVES = 256;

type Tube = Pick<CableTube, 'id' | 'number' | 'allocation'>;

/** Returns the tubes of a range. Throws if one of them isn't free. */
export function chooseReserves<Reserve extends Tube>(tubes: readonly Reserve[], range: string): Reserve[] {
  const chosen = parseGroupRange(range, highestNumber(tubes)).map((wanted) => {
    const tube = tubes.find(({ number }) => number === wanted);
    if (!tube || !isFree(tube)) throw rangeError('GROUP_OCCUPIED');
    return tube;
  });
  if (chosen.length > MOST_RESERVES) throw rangeError('INVALID_RANGE');
  return chosen;
}
