import { cleanLabel } from './cleanLabel.ts';

/** "S1 · M1": a closure goes by its manhole first, where that has a number of its own. */
export function joinMuffe(schachtNumber: string | null | undefined, designation: string): string {
  return [cleanLabel(schachtNumber?.replace(/^INTERNAL-.*/, ''), ''), designation]
    .filter(Boolean)
    .join(' · ');
}
