import { z } from 'zod';
import { coordinatesExplanation, hasBothOrNoCoordinates, note, uuid, Version } from './fields.ts';
import { placeInput } from './kvz.ts';

/** A manhole. */
export const Schacht = z.object({
  id: uuid,
  projectId: uuid,
  number: z.string(),
  address: z.string(),
  latitude: z.number().nullable(),
  longitude: z.number().nullable(),
  note: z.string().nullable(),
  version: Version,
  createdAt: z.string(),
  updatedAt: z.string(),
  muffeCount: z.number(),
});
export type Schacht = z.infer<typeof Schacht>;

const schachtFields = placeInput.extend({ note: note.default(null) });
const schachtCoordinates = { message: 'Coordinates required together', params: coordinatesExplanation };

export const SchachtInput = schachtFields.refine(hasBothOrNoCoordinates, schachtCoordinates);
export type SchachtInput = z.infer<typeof SchachtInput>;

export const SchachtUpdateInput = schachtFields
  .extend({ version: Version })
  .refine(hasBothOrNoCoordinates, schachtCoordinates);
export type SchachtUpdateInput = z.infer<typeof SchachtUpdateInput>;
