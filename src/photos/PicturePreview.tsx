import { formatDateTime } from '../core/display/formatDateTime.ts';
import { useTexts } from '../translations/useTexts.ts';
import { formatPosition } from './formatPosition.ts';

interface Props {
  /** Address of the reduced picture, as soon as it has been created. */
  readonly url?: string;
  readonly capturedAt: string | null;
  readonly gps: { readonly latitude: number; readonly longitude: number } | null;
  /** Lines of the caption band that the photo will have. */
  readonly lines: readonly string[];
}

/** Shows the picked image as it will be stored, with its time and position. */
export function PicturePreview({ url, capturedAt, gps, lines }: Props) {
  const { t, locale } = useTexts();
  return (
    <>
      <figure className="photo-preview">
        {url && <img src={url} alt={t('photos.preview')} />}
        {lines.length > 0 && (
          <figcaption>
            {lines.map((line) => (
              <span key={line}>{line}</span>
            ))}
          </figcaption>
        )}
      </figure>
      <p className="photo-facts">
        <span>{capturedAt ? formatDateTime(capturedAt, locale) : t('photos.captureUnknown')}</span>
        <span>{gps ? formatPosition(gps) : t('photos.gpsUnavailable')}</span>
      </p>
    </>
  );
}
