import { useTexts } from '../../translations/useTexts.ts';
import { ApiError } from '../api/ApiError.ts';

/**
 * Returns a function that turns an error into a text for the user. Codes without a text become a general server
 * error. A screen with its own error texts passes their key, such as "photos.errors"; these take precedence.
 */
export function useErrorText(ownTexts = 'errors'): (error: unknown) => string {
  const { t, tFirst } = useTexts();
  return (error) => {
    const code = error instanceof ApiError ? error.code : 'SERVER_ERROR';
    if (code === 'NOT_STORED') return t('stage322.saveError');
    // The text `errors.TECHNICAL_CHANGE_EXISTS` is the label of a link to the change, not an error message.
    if (code === 'TECHNICAL_CHANGE_EXISTS') return t('stage322.changeExists');
    return tFirst([`${ownTexts}.${code}`, `errors.${code}`]) ?? t('errors.SERVER_ERROR');
  };
}
