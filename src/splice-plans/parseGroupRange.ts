import { ApiError } from '../core/api/ApiError.ts';

export const LONGEST_RANGE_TEXT = 2000;
const MOST_GROUPS = 10_000;

/** The errors that a range can have. Their texts are in "manualPlanning.errors". */
export type RangeFault =
  | 'INVALID_RANGE'
  | 'DUPLICATE_GROUP'
  | 'RANGE_LENGTH_MISMATCH'
  | 'GROUP_CAPACITY'
  | 'GROUP_OCCUPIED'
  | 'BATCH_LIMIT';

export function rangeError(fault: RangeFault): ApiError {
  return new ApiError(400, fault);
}

/**
 * Returns the tube numbers in a text such as "1–6, 9", in the order of the text. Throws a `rangeError` if the text
 * is invalid, or if a number is above `maxNumber` or occurs twice.
 */
export function parseGroupRange(text: string, maxNumber: number): number[] {
  const hasUsableLimit = Number.isInteger(maxNumber) && maxNumber >= 1 && maxNumber <= MOST_GROUPS;
  if (!hasUsableLimit || text.length > LONGEST_RANGE_TEXT) throw rangeError('INVALID_RANGE');
  const numbers = new Set<number>();
  for (const part of text.split(',')) {
    const [, firstDigits, lastDigits = firstDigits] = /^(\d+)(?:\s*[-–—]\s*(\d+))?$/.exec(part.trim()) ?? [];
    const [first, last] = [Number(firstDigits), Number(lastDigits)];
    if (!(first >= 1 && first <= last && last <= maxNumber)) throw rangeError('INVALID_RANGE');
    for (let number = first; number <= last; number += 1) {
      if (numbers.has(number)) throw rangeError('DUPLICATE_GROUP');
      numbers.add(number);
    }
  }
  return [...numbers];
}
