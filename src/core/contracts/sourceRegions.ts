import { z } from 'zod';
import { ENTITY_KINDS, IMPORT_ENTRY_KINDS } from './enumerations.ts';
import { listOf, trimmedText, uuid, Version } from './fields.ts';
import { PageRect } from './pageGeometry.ts';

export const SELECTION_TYPES = ['OBJECT', 'CABLE', 'SPLICE_TABLE', 'NOTE'] as const;
export type SelectionType = (typeof SELECTION_TYPES)[number];

const rectangle = { x: z.number(), y: z.number(), width: z.number(), height: z.number() };

/** A rectangle on a page of a document that says something about the network. */
export const SourceRegion = z.object({
  id: uuid,
  pageNumber: z.number(),
  ...rectangle,
  selectionType: z.enum(SELECTION_TYPES),
  /** Words, or the code of a reason that the recognition gives. */
  note: z.string().nullable(),
  /** The object that it documents. */
  origin: z.object({ objectType: z.enum(ENTITY_KINDS), objectId: uuid }).nullish(),
  /** The entry of the import draft that was made from it. */
  entry: z.object({ id: uuid }).nullish(),
  version: Version,
});
export type SourceRegion = z.infer<typeof SourceRegion>;
export const SourceRegionPage = listOf(SourceRegion);

const described = {
  note: trimmedText(0, 4000),
  selectionType: z.enum(SELECTION_TYPES),
  objectType: z.enum(ENTITY_KINDS).nullish(),
  objectId: uuid.nullish(),
};

export const SourceRegionInput = z.strictObject({
  ...rectangle,
  pageNumber: z.int().min(1),
  ...described,
  /** Makes an entry of the import draft, too. */
  entryData: z
    .strictObject({
      objectType: z.enum(IMPORT_ENTRY_KINDS),
      fields: z.record(z.string(), z.unknown()),
      proposedAction: z.literal('CREATE'),
      existingObjectId: z.null(),
      regionIds: z.array(uuid).max(0),
    })
    .optional(),
});
export type SourceRegionInput = z.infer<typeof SourceRegionInput>;

export const SourceRegionUpdateInput = z.strictObject({
  version: Version,
  rectangle: PageRect,
  ...described,
});
export type SourceRegionUpdateInput = z.infer<typeof SourceRegionUpdateInput>;
