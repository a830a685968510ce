import { parseGroupRange, rangeError } from './parseGroupRange.ts';

export interface GroupPair {
  readonly sourceNumber: number;
  readonly targetNumber: number;
}

/** Pairs the groups of two equally long ranges in the order in which they are written. */
export function pairGroupRanges(
  sourceText: string,
  targetText: string,
  sourceMax: number,
  targetMax: number,
): GroupPair[] {
  const sources = parseGroupRange(sourceText, sourceMax);
  const targets = parseGroupRange(targetText, targetMax);
  if (sources.length !== targets.length) throw rangeError('RANGE_LENGTH_MISMATCH');
  return sources.flatMap((sourceNumber, index) => {
    const targetNumber = targets[index];
    return targetNumber === undefined ? [] : [{ sourceNumber, targetNumber }];
  });
}
