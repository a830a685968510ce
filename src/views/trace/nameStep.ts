import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { shortenUuid } from '../../core/display/shortenUuid.ts';

/** What a path's object is called. One that has only its record id shows the ends of that. */
export function nameStep(label: string, fallback: string) {
  return shortenUuid(cleanLabel(label, label), fallback);
}
