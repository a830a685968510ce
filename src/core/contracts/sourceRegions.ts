import { z } from 'zod';
import {
  anyCode,
  looseNullable,
  looseNullish,
  looseOptional,
  numberOrZero,
  shownPageOf,
  stringOrEmpty,
} from './answerFields.ts';
import { ENTITY_KINDS, type EntityKind, IMPORT_ENTRY_KINDS } from './enumerations.ts';
import { trimmedText, uuid, Version } from './fields.ts';
import { PageRect } from './pageGeometry.ts';

export const SELECTION_TYPES = ['OBJECT', 'CABLE', 'SPLICE_TABLE', 'NOTE'] as const;
export type SelectionType = (typeof SELECTION_TYPES)[number];

const rectangle = { x: z.number(), y: z.number(), width: z.number(), height: z.number() };

/** As an answer tells where something stands on a page. */
export const shownRectangle = {
  x: numberOrZero,
  y: numberOrZero,
  width: numberOrZero,
  height: numberOrZero,
};
export const shownPage = looseOptional(z.number()).transform((page) => page ?? 1);

/** A rectangle on a page of a document that says something about the network. */
export const SourceRegion = z.object({
  id: z.string(),
  pageNumber: shownPage,
  ...shownRectangle,
  selectionType: anyCode<SelectionType>().catch('OBJECT'),
  /** Words, or the code of a reason that the recognition gives. */
  note: looseNullable(z.string()),
  /** The object that it documents. */
  origin: looseNullish(z.object({ objectType: anyCode<EntityKind>(), objectId: stringOrEmpty })),
  /** The entry of the import draft that was made from it. */
  entry: looseNullish(z.object({ id: z.string() })),
  version: numberOrZero,
});
export type SourceRegion = z.infer<typeof SourceRegion>;
export const SourceRegionPage = shownPageOf(SourceRegion);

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
