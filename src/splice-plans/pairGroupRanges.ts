import { parseGroupRange, rangeError } from './parseGroupRange.ts';

export interface GroupPair {
  readonly sourceNumber: number;
  readonly targetNumber: number;
}

/** Pairs the tubes of two equally long ranges in the order in which their numbers were entered. */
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
