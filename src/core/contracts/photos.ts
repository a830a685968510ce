import { z } from 'zod';
import { KvzChecklistCode, MuffeChecklistCode } from './enumerations.ts';
import { latitude, lineText, longitude, trimmedText, utcTimestamp, uuid } from './fields.ts';
import { lazySchema } from './lazySchema.ts';

export const PhotoPolicy = lazySchema(() =>
  z.object({
    /** Of a stored photo, its EXIF block included. */
    maxBytes: z.number().positive(),
    /** Pixels of the longer side of a processed photo. */
    longSide: z.number().positive(),
    /** The JPEG quality tried first. */
    quality: z.number().positive().max(1),
    inputMaxBytes: z.number().positive(),
    inputMaxPixels: z.number().positive(),
    /** How far a device position may lie from the moment it is used for. */
    gpsMaxAgeMs: z.number().positive(),
    /** Up to here a gallery original is kept as it is. */
    originalMaxPixels: z.number().positive().optional(),
  }),
);
export type PhotoPolicy = z.infer<typeof PhotoPolicy>;

/** Holds where the server names no limit of its own. */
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

/** A position that the device measured. */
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

/** A position that a photo brought along. */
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

/** Of a stored photo, in pixels. */
export const LONGEST_PHOTO_SIDE = 10_000;
/** Of a gallery original, where the server names no limit of its own. */
export const ORIGINAL_MAX_PIXELS = 12_000_000;

export const PhotoMetadata = lazySchema(() =>
  z
    .strictObject({
      /** The object's id; for a splice the assignment's. */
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
      /** Of the stored image. */
      sha256: z.string().regex(/^[0-9a-f]{64}$/),
      /** 1: a caption band is drawn into the image. */
      watermarkVersion: z.literal([0, 1]),
    })
    .refine(isTrueToItsSource),
);
export type PhotoMetadata = z.infer<typeof PhotoMetadata>;

/** A gallery photo is kept as it was found; any other is this app's own JPEG, taken at a known time. */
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

/** Of two copies the one with the higher revision is the newer. */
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

/** The position, unless it isn't the device's own or was measured too long before or after `now`. */
export function filterFreshGpsFix(fix: unknown, now = Date.now()): GpsFix | null {
  const measured = GpsFix.safeParse(fix);
  if (!measured.success) return null;
  const distance = Math.abs(now - Date.parse(measured.data.measuredAt));
  return distance <= DEFAULT_PHOTO_POLICY.gpsMaxAgeMs ? measured.data : null;
}
