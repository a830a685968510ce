import { useTexts } from '../../translations/useTexts.ts';
import { ApiError } from '../api/ApiError.ts';

/**
 * Tells what went wrong in the reader's words; a code without a text of its own reads as a general server error. A
 * screen with wordings of its own names their place, such as "photos.errors"; they go first.
 */
export function useErrorText(ownTexts = 'errors'): (error: unknown) => string {
  const { t, tFirst } = useTexts();
  return (error) => {
    const code = error instanceof ApiError ? error.code : 'SERVER_ERROR';
    if (code === 'NOT_STORED') return t('stage322.saveError');
    // Its own text is that of the link to the change.
    if (code === 'TECHNICAL_CHANGE_EXISTS') return t('stage322.changeExists');
    return tFirst([`${ownTexts}.${code}`, `errors.${code}`]) ?? t('errors.SERVER_ERROR');
  };
}
