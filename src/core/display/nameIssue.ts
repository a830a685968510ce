import { translateFirst } from '../../translations/translate.ts';

/** What is wrong at a cabinet or a cable. Two of the codes mean one thing, so that it has one text and is told once. */
export function nameIssue(code: string, tFirst: typeof translateFirst = translateFirst): string {
  const told = code === 'CABLE_LABEL_MISSING' ? 'CABLE_LENGTH_MISSING' : code;
  return tFirst([`issueCodes.${told}`]) ?? code;
}
