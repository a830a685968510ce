import { ApiError } from '../core/api/ApiError.ts';
import { useTexts } from '../translations/useTexts.ts';

/** The error line of the photo screens; nothing while there is no error. */
export function PhotoErrorMessage({ error }: { readonly error?: unknown }) {
  const { t, tFirst } = useTexts();
  if (!error) return null;
  const code = codeOf(error);
  return (
    <p role="alert" className="field-error">
      {tFirst([`photos.errors.${code}`, `errors.${code}`]) ?? t('photos.failed')}
    </p>
  );
}

function codeOf(error: unknown): string {
  if (error instanceof ApiError) return error.code;
  return error instanceof Error && error.message !== '' ? error.message : 'UNKNOWN';
}
