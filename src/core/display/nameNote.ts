import { translateFirst } from '../../translations/translate.ts';

/**
 * Returns the text of a note in a document: written by a user, or explaining why the recognition marked the place.
 */
export function nameNote(note: string): string {
  return translateFirst([`recognition.reasons.${note}`, `topology.reasons.${note}`]) ?? note;
}
