import type { SourceRegion } from '../../core/contracts/sourceRegions.ts';
import { nameNote } from '../../core/display/nameNote.ts';

/** Whether neither an object nor somebody's own words say what a region is about. */
export function isNameless({ origin, note }: SourceRegion): boolean {
  return !origin && (!note || nameNote(note) !== note);
}
