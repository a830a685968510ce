import { LONGEST_PHOTO_SIDE, ORIGINAL_MAX_PIXELS, type PhotoPolicy } from '../core/contracts/photos.ts';
import { currentLocale } from '../translations/currentLanguage.ts';
import { translate } from '../translations/translate.ts';
import type { PictureSize } from './layOutPhoto.ts';
import type { PhotoSource } from './photoRequest.ts';

export interface RefusedPhoto {
  readonly source: PhotoSource;
  readonly policy: PhotoPolicy;
  readonly size?: PictureSize | undefined;
}

/**
 * Explains a photo that was refused for its size: the limit in the units that cameras use, and what the user can
 * do. Returns undefined for other errors.
 */
export function explainPhotoLimit(code: string, photo: RefusedPhoto): string | undefined {
  if (code !== 'PHOTO_PIXELS' && code !== 'PHOTO_TOO_LARGE') return undefined;
  const limit = code === 'PHOTO_PIXELS' ? namePixelLimit(photo) : nameFileLimit(photo);
  const wayOn =
    photo.source === 'GALLERY'
      ? translate('photos.limits.takeAnew', { camera: translate('photos.camera') })
      : translate('photos.limits.lowerCamera');
  return [limit, wayOn].filter(Boolean).join(' ');
}

/** Returns undefined if the photo's size is unknown, or within the limit: the server then has a lower one. */
function namePixelLimit({ source, policy, size }: RefusedPhoto): string | undefined {
  if (!size) return undefined;
  const { width, height } = size;
  const own = `${width} × ${height}`;
  const isGallery = source === 'GALLERY';
  if (isGallery && Math.max(width, height) > LONGEST_PHOTO_SIDE) {
    return translate('photos.limits.side', { limit: write(LONGEST_PHOTO_SIDE), own });
  }
  const most = isGallery ? (policy.originalMaxPixels ?? ORIGINAL_MAX_PIXELS) : policy.inputMaxPixels;
  if (width * height <= most) return undefined;
  const scale = Math.sqrt(most / (width * height));
  const allowed = [width, height].map((side) => Math.round(side * scale)).join(' × ');
  return translate('photos.limits.pixels', { limit: write(most / 1_000_000), allowed, own });
}

function nameFileLimit({ source, policy }: RefusedPhoto): string | undefined {
  if (source !== 'GALLERY') return undefined;
  return translate('photos.limits.file', { limit: write(policy.maxBytes / 1024 / 1024) });
}

function write(value: number): string {
  return value.toLocaleString(currentLocale(), { maximumFractionDigits: 1 });
}
