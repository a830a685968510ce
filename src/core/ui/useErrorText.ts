import { useTexts } from '../../translations/useTexts.ts';
import { ApiError } from '../api/ApiError.ts';

/** Tells what went wrong in the reader's words; a code without a text of its own reads as a general server error. */
export function useErrorText(): (error: unknown) => string {
  const { t, tFirst } = useTexts();
  return (error) => {
    const code = error instanceof ApiError ? error.code : 'SERVER_ERROR';
    return tFirst([`errors.${code}`]) ?? t('errors.SERVER_ERROR');
  };
}
