import { isSameLine } from '../../src/core/contracts/isSameLine.ts';
import { Refusal } from '../Refusal.ts';

/**
 * Refuses a name or number that another object already has. `present` is the object's current name: older objects
 * may share a name, and must remain editable.
 */
export function checkNameFree(taken: Iterable<string>, wanted: string, present?: string): void {
  if (present !== undefined && isSameLine(present, wanted)) return;
  for (const name of taken) if (isSameLine(name, wanted)) throw new Refusal(409, 'CONFLICT');
}
