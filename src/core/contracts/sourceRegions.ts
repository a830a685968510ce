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

/** A rectangle on a page, as contained in answers. */
export const shownRectangle = {
  x: numberOrZero,
  y: numberOrZero,
  width: numberOrZero,
  height: numberOrZero,
};
export const shownPage = looseOptional(z.number()).transform((page) => page ?? 1);

/** A rectangle on a page of a document that contains information about the network. */
export const SourceRegion = z.object({
  id: z.string(),
  pageNumber: shownPage,
  ...shownRectangle,
  selectionType: anyCode<SelectionType>().catch('OBJECT'),
  /** A text, or the code of a reason from the analysis. */
  note: looseNullable(z.string()),
  /** The object that the region documents. */
  origin: looseNullish(z.object({ objectType: anyCode<EntityKind>(), objectId: stringOrEmpty })),
  /** The entry of the import draft that was created from the region. */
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
  /** If set, the server also creates an entry in the import draft. */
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
