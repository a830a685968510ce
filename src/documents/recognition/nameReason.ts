import { translate, translateFirst } from '../../translations/translate.ts';

/** Returns the text for a code that explains a result or a warning of an analysis, such as a missing address. */
export function nameReason(code: string): string {
  return translateFirst([`recognition.reasons.${code}`]) ?? translate('recognition.manualReview');
}
