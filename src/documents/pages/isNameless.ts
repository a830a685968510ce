import type { SourceRegion } from '../../core/contracts/sourceRegions.ts';
import { nameNote } from '../../core/display/nameNote.ts';

/**
 * Whether a region has neither an object nor a description by a user. A reason code from the analysis doesn't count
 * as a description.
 */
export function isNameless({ origin, note }: SourceRegion): boolean {
  return !origin && (!note || nameNote(note) !== note);
}
