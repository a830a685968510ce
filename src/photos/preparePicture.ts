import { readPhotoExif, writePhotoExif } from '../core/contracts/photoExif.ts';
import {
  type ExifGpsFix,
  type GpsFix,
  LONGEST_PHOTO_SIDE,
  ORIGINAL_MAX_PIXELS,
  type PhotoPolicy,
} from '../core/contracts/photos.ts';
import { encodeBase64 } from '../offline/vault/base64.ts';
import { canvasToJpeg, type Surface } from './canvasToJpeg.ts';
import { decodePicture, type PictureFile } from './decodePicture.ts';
import { drawPhoto, withDrawnPhoto } from './drawPhoto.ts';
import { encodePicture } from './encodePicture.ts';
import { layOutPhoto, layOutThumbnail, type PictureSize, THUMBNAIL_WIDTH } from './layOutPhoto.ts';
import { PictureSizeError } from './PictureSizeError.ts';
import { readBlobBytes } from './readBlobBytes.ts';
import { readPicture } from './readPicture.ts';
import { withSurface } from './withSurface.ts';

/**
 * A picture from the camera. It is stored as a scaled JPEG, with its time and position in the EXIF data and `lines`
 * in a band below the picture.
 */
export interface CameraPicture {
  readonly source: 'CAMERA';
  readonly file: Blob;
  readonly policy: PhotoPolicy;
  readonly capturedAt: string;
  readonly gps: GpsFix | null;
  readonly lines: readonly string[];
}

/** A picture from the gallery. It is stored byte for byte. */
export interface GalleryPicture {
  readonly source: 'GALLERY';
  readonly file: Blob;
  readonly policy: PhotoPolicy;
}

/** A photo as it is queued. `data` and `thumb` are images as base64 text. */
export interface PreparedPicture extends PictureSize {
  readonly data: string;
  readonly thumb: string;
  readonly mime: 'image/jpeg' | 'image/png';
  readonly byteSize: number;
  readonly sha256: string;
  readonly capturedAt: string | null;
  readonly gps: GpsFix | ExifGpsFix | null;
}

const LOWEST_QUALITY = 0.7;
const QUALITY_STEP = 0.05;
const THUMBNAIL_QUALITY = 0.75;

/** Does all work on the pixels of a photo. Needs no DOM, so that it can run in a worker. */
export async function preparePicture(request: CameraPicture | GalleryPicture): Promise<PreparedPicture> {
  const file = await readPicture(request.file, request.policy);
  return request.source === 'CAMERA'
    ? prepareCameraPicture(file, request)
    : prepareGalleryPicture(file, request.policy);
}

async function prepareCameraPicture(
  file: PictureFile,
  { policy, capturedAt, gps, lines }: CameraPicture,
): Promise<PreparedPicture> {
  return withDrawnPhoto(file, policy.longSide, lines, async (surface, { width, height }) => {
    const thumb = await encodeThumbnail(surface, { width, height });
    const bytes = await encodeWithinLimit(surface, policy, (jpeg) => writePhotoExif(jpeg, capturedAt, gps));
    return { ...(await encodePicture(bytes)), thumb, mime: 'image/jpeg', width, height, capturedAt, gps };
  });
}

async function prepareGalleryPicture(file: PictureFile, policy: PhotoPolicy): Promise<PreparedPicture> {
  const { bytes, header } = file;
  const { width, height, mime } = header;
  if (bytes.length > policy.maxBytes) throw new Error('PHOTO_TOO_LARGE');
  if (Math.max(width, height) > LONGEST_PHOTO_SIDE) throw new PictureSizeError(header);
  if (width * height > (policy.originalMaxPixels ?? ORIGINAL_MAX_PIXELS)) throw new PictureSizeError(header);
  const { capturedAt, gps } = readPhotoExif(bytes);

  // Decoded only to create the thumbnail, and to check that the file really is a picture.
  const picture = await decodePicture(file, Math.min(1, THUMBNAIL_WIDTH / Math.min(width, height)));
  try {
    const thumb = await encodeThumbnail(picture.image, layOutPhoto(picture.size, policy.longSide, 0));
    return { ...(await encodePicture(bytes)), thumb, mime, width, height, capturedAt, gps };
  } finally {
    picture.close();
  }
}

async function encodeThumbnail(photo: CanvasImageSource, size: PictureSize): Promise<string> {
  const thumbnail = layOutThumbnail(size);
  return withSurface(thumbnail, async (surface, pen) => {
    drawPhoto(pen, photo, { ...thumbnail, pictureHeight: thumbnail.height, bandHeight: 0 }, []);
    return encodeBase64(await readBlobBytes(await canvasToJpeg(surface, THUMBNAIL_QUALITY)));
  });
}

/** Lowers the quality step by step until the photo fits the limit, including the data that `complete` adds. */
async function encodeWithinLimit(
  surface: Surface,
  { quality, maxBytes }: Pick<PhotoPolicy, 'quality' | 'maxBytes'>,
  complete: (jpeg: Uint8Array) => Uint8Array<ArrayBuffer>,
): Promise<Uint8Array<ArrayBuffer>> {
  const bytes = complete(await readBlobBytes(await canvasToJpeg(surface, quality)));
  if (bytes.length <= maxBytes) return bytes;
  if (quality <= LOWEST_QUALITY) throw new Error('PHOTO_TOO_LARGE');
  const lowerQuality = Math.max(LOWEST_QUALITY, quality - QUALITY_STEP);
  return encodeWithinLimit(surface, { quality: lowerQuality, maxBytes }, complete);
}
