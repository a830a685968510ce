import { translateFirst } from '../../translations/translate.ts';

/** The note at a place in a document: somebody's own words, or the reason that the recognition marked it for. */
export function nameNote(note: string): string {
  return translateFirst([`recognition.reasons.${note}`, `topology.reasons.${note}`]) ?? note;
}
