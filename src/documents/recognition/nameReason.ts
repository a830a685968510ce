import { translate, translateFirst } from '../../translations/translate.ts';

/** Returns the text for a reason code, which says why the analysis is certain about a result or not. */
export function nameReason(code: string): string {
  return translateFirst([`recognition.reasons.${code}`]) ?? translate('recognition.manualReview');
}
