import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { nameCableText } from '../../core/display/markCable.ts';
import { shortenUuid } from '../../core/display/shortenUuid.ts';

/** What a path's object is called. One that has only its record id shows the ends of that. */
export function nameStep(label: string, fallback: string) {
  return shortenUuid(cleanLabel(label, label), fallback);
}

/** The same of a cable: one without a name has its mark. */
export function nameTracedCable(label: string) {
  return { primary: nameCableText(label), full: label };
}
