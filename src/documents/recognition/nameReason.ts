import { translate, translateFirst } from '../../translations/translate.ts';

/** Why the recognition is sure of something, or isn't. */
export function nameReason(code: string): string {
  return translateFirst([`recognition.reasons.${code}`]) ?? translate('recognition.manualReview');
}
