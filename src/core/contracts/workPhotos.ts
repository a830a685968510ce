import { z } from 'zod';
import { looseNullable, stringOrEmpty } from './answerFields.ts';
import { latitude, listOf, longitude, uuid, Version } from './fields.ts';
import { PhotoScope } from './photos.ts';

/** A piece of work that a photo of an object can document. */
export const PhotoScopeChoice = z.object({
  scope: PhotoScope,
  /** Tells it from its neighbours: the cable of a direction, the two ends of a splice. */
  caption: z.string().optional(),
});
export type PhotoScopeChoice = z.infer<typeof PhotoScopeChoice>;

/** What one has to know of an object to photograph it. */
export const PhotoContext = z.object({
  /** Stands in the caption band. */
  label: z.string(),
  scopes: z.array(PhotoScopeChoice),
  /** There are more splices than `scopes` lists. */
  hasMoreAssignments: z.boolean().optional(),
});
export type PhotoContext = z.infer<typeof PhotoContext>;

/** A photo that has arrived. */
export const ServerPhoto = z.object({
  /** The id of the operation that brought it. */
  id: uuid,
  version: Version,
  scope: PhotoScope,
  author: z.object({ name: z.string() }),
  authorId: uuid,
  capturedAt: z.string().nullable(),
  uploadedAt: z.string(),
  /** GOOGLE_DRIVE among others. */
  storageProvider: z.string(),
  comment: stringOrEmpty,
  gps: looseNullable(z.object({ latitude, longitude, accuracy: z.number().nullable() })),
});
export type ServerPhoto = z.infer<typeof ServerPhoto>;

export const ServerPhotoPage = listOf(ServerPhoto);
export type ServerPhotoPage = z.infer<typeof ServerPhotoPage>;
