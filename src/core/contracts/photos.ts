import { z } from 'zod';
import { KvzChecklistCode, MuffeChecklistCode } from './enumerations.ts';
import { latitude, lineText, longitude, trimmedText, utcTimestamp, uuid } from './fields.ts';
import { lazySchema } from './lazySchema.ts';

export const PhotoPolicy = lazySchema(() =>
  z.object({
    /** For a stored photo, including its EXIF block. */
    maxBytes: z.number().positive(),
    /** Longer side of a processed photo, in pixels. */
    longSide: z.number().positive(),
    /** The JPEG quality of the first attempt. It is lowered if the photo is too large. */
    quality: z.number().positive().max(1),
    inputMaxBytes: z.number().positive(),
    inputMaxPixels: z.number().positive(),
    /**
     * Maximum time between measuring a device position and using it. Only the default is used, not the server's
     * value.
     */
    gpsMaxAgeMs: z.number().positive(),
    /** Photos from the gallery with more pixels are refused. */
    originalMaxPixels: z.number().positive().optional(),
  }),
);
export type PhotoPolicy = z.infer<typeof PhotoPolicy>;

/** Used where the server sets no limits. */
export const DEFAULT_PHOTO_POLICY: PhotoPolicy = {
  maxBytes: 5 * 1024 * 1024,
  longSide: 2400,
  quality: 0.84,
  inputMaxBytes: 32 * 1024 * 1024,
  inputMaxPixels: 64_000_000,
  gpsMaxAgeMs: 120_000,
};

/** What a photo documents. */
export const PhotoScope = lazySchema(() =>
  z.discriminatedUnion('type', [
    z.strictObject({ type: z.literal('GENERAL') }),
    z.strictObject({ type: z.literal('KVZ_CHECKLIST'), itemId: uuid, code: KvzChecklistCode }),
    z.strictObject({ type: z.literal('MUFFE_CHECKLIST'), itemId: uuid, code: MuffeChecklistCode }),
    z.strictObject({ type: z.literal('MUFFE_DIRECTION'), workId: uuid }),
    z.strictObject({ type: z.literal('POP_INSTALLATION') }),
    z.strictObject({ type: z.literal('SPLICE'), assignmentId: uuid, planId: uuid }),
  ]),
);
export type PhotoScope = z.infer<typeof PhotoScope>;

/** A position measured by the device. */
export const GpsFix = lazySchema(() =>
  z.strictObject({
    latitude,
    longitude,
    /** In metres. */
    accuracy: z.number().min(0).max(1_000_000),
    measuredAt: utcTimestamp,
    source: z.literal('GEOLOCATION_API'),
  }),
);
export type GpsFix = z.infer<typeof GpsFix>;

/** A position from the EXIF data of a photo. */
export const ExifGpsFix = lazySchema(() =>
  z.strictObject({
    latitude,
    longitude,
    accuracy: z.null(),
    measuredAt: z.null(),
    source: z.literal('EXIF'),
  }),
);
export type ExifGpsFix = z.infer<typeof ExifGpsFix>;

/** For a stored photo, in pixels. */
export const LONGEST_PHOTO_SIDE = 10_000;
/** For a photo from the gallery, unless the server sets another limit. */
export const ORIGINAL_MAX_PIXELS = 12_000_000;

export const PhotoMetadata = lazySchema(() =>
  z
    .strictObject({
      /** Id of the object. For a splice, id of the splice assignment. */
      taskId: uuid,
      scope: PhotoScope,
      comment: trimmedText(0, 1000),
      capturedAt: utcTimestamp.nullable(),
      timeSource: z.enum(['CLIENT_ATTACHMENT', 'CAMERA', 'GALLERY']),
      gps: z.discriminatedUnion('source', [GpsFix, ExifGpsFix]).nullable(),
      mime: z.enum(['image/jpeg', 'image/png']),
      byteSize: z
        .int()
        .min(1)
        .max(10 * 1024 * 1024),
      width: z.int().min(1).max(LONGEST_PHOTO_SIDE),
      height: z.int().min(1).max(LONGEST_PHOTO_SIDE),
      /** Hash of the stored image. */
      sha256: z.string().regex(/^[0-9a-f]{64}$/),
      /** 1 if a caption band is drawn into the image. */
      watermarkVersion: z.literal([0, 1]),
    })
    .refine(isTrueToItsSource),
);
export type PhotoMetadata = z.infer<typeof PhotoMetadata>;

/**
 * Whether the metadata fits the photo's source. Photos from the gallery are stored unchanged. All others are JPEGs
 * that this app has created, with a known capture time.
 */
function isTrueToItsSource(photo: {
  timeSource: string;
  watermarkVersion: number;
  mime: string;
  capturedAt: string | null;
  gps: GpsFix | ExifGpsFix | null;
}) {
  if (photo.timeSource === 'GALLERY')
    return photo.watermarkVersion === 0 && photo.gps?.source !== 'GEOLOCATION_API';
  return photo.mime === 'image/jpeg' && photo.capturedAt !== null && photo.gps?.source !== 'EXIF';
}

/** What the caption band of a photo shows. */
export const PhotoCaptionInput = lazySchema(() =>
  z.strictObject({
    enabled: z.boolean(),
    company: lineText(0, 80),
    object: z.boolean(),
    date: z.boolean(),
    time: z.boolean(),
    coordinates: z.boolean(),
    accuracy: z.boolean(),
  }),
);
export type PhotoCaptionInput = z.infer<typeof PhotoCaptionInput>;

/** Of two copies, the one with the higher `revision` is newer. */
export const PhotoCaption = lazySchema(() => PhotoCaptionInput.extend({ revision: z.int().min(0) }));
export type PhotoCaption = z.infer<typeof PhotoCaption>;

export const DEFAULT_PHOTO_CAPTION: PhotoCaption = {
  enabled: true,
  company: '',
  object: true,
  date: true,
  time: true,
  coordinates: true,
  accuracy: true,
  revision: 0,
};

/** Returns the position, or null if the device didn't measure it, or measured it too long before or after `now`. */
export function filterFreshGpsFix(fix: unknown, now = Date.now()): GpsFix | null {
  const measured = GpsFix.safeParse(fix);
  if (!measured.success) return null;
  const distance = Math.abs(now - Date.parse(measured.data.measuredAt));
  return distance <= DEFAULT_PHOTO_POLICY.gpsMaxAgeMs ? measured.data : null;
}
