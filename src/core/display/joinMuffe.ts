import { cleanLabel } from './cleanLabel.ts';

/** Names a closure together with its manhole: "S1 · M1". Omits the manhole if it has no number. */
export function joinMuffe(schachtNumber: string | null | undefined, designation: string): string {
  return [cleanLabel(schachtNumber?.replace(/^INTERNAL-.*/, ''), ''), designation]
    .filter(Boolean)
    .join(' · ');
}
