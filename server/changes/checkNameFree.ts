import { isSameLine } from '../../src/core/contracts/isSameLine.ts';
import { Refusal } from '../Refusal.ts';

/**
 * Refuses a name or a number that one of the others has already. Older records can share theirs: whoever changes
 * something else of them isn't held up by it, so `present` tells the one that the record has.
 */
export function checkNameFree(taken: Iterable<string>, wanted: string, present?: string): void {
  if (present !== undefined && isSameLine(present, wanted)) return;
  for (const name of taken) if (isSameLine(name, wanted)) throw new Refusal(409, 'CONFLICT');
}
