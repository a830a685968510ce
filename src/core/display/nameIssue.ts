import { translateFirst } from '../../translations/translate.ts';

/**
 * Returns the text for an issue of a cabinet or cable. Two of the codes mean the same and share a text, so that
 * callers can show it only once.
 */
export function nameIssue(code: string, tFirst: typeof translateFirst = translateFirst): string {
  const told = code === 'CABLE_LABEL_MISSING' ? 'CABLE_LENGTH_MISSING' : code;
  return tFirst([`issueCodes.${told}`]) ?? code;
}
