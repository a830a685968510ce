import { ApiError } from '../core/api/ApiError.ts';
import { useTexts } from '../translations/useTexts.ts';
import { explainPhotoLimit, type RefusedPhoto } from './explainPhotoLimit.ts';
import { PictureSizeError } from './PictureSizeError.ts';

interface Props {
  readonly error?: unknown;
  /** The photo that the error is about. */
  readonly photo?: RefusedPhoto | undefined;
}

/** Error message of the photo screens. Renders nothing without an error. */
export function PhotoErrorMessage({ error, photo }: Props) {
  const { t, tFirst } = useTexts();
  if (!error) return null;
  const code = codeOf(error);
  const size = error instanceof PictureSizeError ? error.size : photo?.size;
  const explanation = photo && explainPhotoLimit(code, { ...photo, size });
  return (
    <p role="alert" className="field-error">
      {tFirst([`photos.errors.${code}`, `errors.${code}`]) ?? t('photos.failed')}
      {explanation && (
        <>
          <br />
          {explanation}
        </>
      )}
    </p>
  );
}

function codeOf(error: unknown): string {
  if (error instanceof ApiError) return error.code;
  return error instanceof Error && error.message !== '' ? error.message : 'UNKNOWN';
}
