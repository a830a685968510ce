import { formatDateTime } from '../core/display/formatDateTime.ts';
import { useTexts } from '../translations/useTexts.ts';
import { formatPosition } from './formatPosition.ts';

interface Props {
  /** Of the picture in small, once it is there. */
  readonly url?: string;
  readonly capturedAt: string | null;
  readonly gps: { readonly latitude: number; readonly longitude: number } | null;
  /** Of the caption band that the photo will have. */
  readonly lines: readonly string[];
}

/** The picked image as it will be kept, with the time and the place that will go with it. */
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
