import { z } from 'zod';
import { looseNullable, stringOrEmpty } from './answerFields.ts';
import { latitude, listOf, longitude, uuid, Version } from './fields.ts';
import { PhotoScope } from './photos.ts';

/** A subject that a photo of an object can document. */
export const PhotoScopeChoice = z.object({
  scope: PhotoScope,
  /** Distinguishes similar subjects: the cable of a direction, or the two ends of a splice. */
  caption: z.string().optional(),
});
export type PhotoScopeChoice = z.infer<typeof PhotoScopeChoice>;

/** Data about an object that is needed to take photos of it. */
export const PhotoContext = z.object({
  /** Shown in the caption band of the photo. */
  label: z.string(),
  scopes: z.array(PhotoScopeChoice),
  /** Whether the object has more splices than `scopes` lists. */
  hasMoreAssignments: z.boolean().optional(),
});
export type PhotoContext = z.infer<typeof PhotoContext>;

/** A photo that the server has received. */
export const ServerPhoto = z.object({
  /** Id of the operation that uploaded the photo. */
  id: uuid,
  version: Version,
  scope: PhotoScope,
  author: z.object({ name: z.string() }),
  authorId: uuid,
  capturedAt: z.string().nullable(),
  uploadedAt: z.string(),
  /** For example `GOOGLE_DRIVE`. */
  storageProvider: z.string(),
  comment: stringOrEmpty,
  gps: looseNullable(z.object({ latitude, longitude, accuracy: z.number().nullable() })),
});
export type ServerPhoto = z.infer<typeof ServerPhoto>;

export const ServerPhotoPage = listOf(ServerPhoto);
export type ServerPhotoPage = z.infer<typeof ServerPhotoPage>;
