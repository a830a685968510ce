import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { shortenUuid } from '../../core/display/shortenUuid.ts';

/** Returns the name of an object on a path. A name that is only a record id is shortened to its two ends. */
export function nameStep(label: string, fallback: string) {
  return shortenUuid(cleanLabel(label, label), fallback);
}
