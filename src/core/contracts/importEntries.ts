import { z } from 'zod';
import {
  anyCode,
  anything,
  flagOrFalse,
  listOrEmpty,
  looseNullable,
  looseNullish,
  numberOrZero,
  partOrEmpty,
  shownPageOf,
  stringOrEmpty,
} from './answerFields.ts';
import { FieldValues } from './editing.ts';
import {
  ColorCode,
  EndpointType,
  IMPORT_ENTRY_KINDS,
  type ImportEntryKind,
  type ImportEntryState,
  PositionCode,
  PROPOSED_ACTIONS,
  type ProposedAction,
} from './enumerations.ts';
import { latitude, lineText, longitude, reason, trimmedText, uuid, Version } from './fields.ts';
import { SourceRegion, shownPage } from './sourceRegions.ts';

const designation = lineText(1, 200).optional();
const longText = trimmedText(0, 4000).optional();
const address = lineText(0, 500).optional();
const count = z.int().min(1).max(1_000_000).optional();
const diameter = z.number().positive().max(1000).optional();
const length = z.number().min(0).optional();
const id = uuid.optional();
const owner = {
  ownerType: EndpointType.extract(['MUFFE', 'POP']).optional(),
  ownerDesignation: designation,
  schachtNumber: designation,
};

/**
 * The fields that an import entry can have, by the type of the proposed object. The entry editor shows them in this
 * order.
 */
export const IMPORT_ENTRY_FIELDS = {
  Kvz: z.strictObject({
    number: designation,
    address,
    latitude: latitude.optional(),
    longitude: longitude.optional(),
    description: longText,
  }),
  Schacht: z.strictObject({ number: designation, address, description: longText, note: longText }),
  Muffe: z.strictObject({ designation, schachtId: id, schachtNumber: designation, note: longText }),
  Pop: z.strictObject({ designation, address, note: longText }),
  Evs: z.strictObject({ number: count, popId: id, popDesignation: designation, note: longText }),
  CableConnection: z.strictObject({
    cableDesignation: designation,
    lineIdentifier: designation,
    rezizCount: count,
    fibersPerTube: count,
    endAType: EndpointType.optional(),
    endAId: id,
    endBType: EndpointType.optional(),
    endBId: id,
    lengthMarkA: length,
    lengthMarkB: length,
    calculatedLength: length,
    totalCableLength: length,
    usedTubeRange: designation,
    usedTubeCount: count,
    ...owner,
    note: longText,
  }),
  MicroductBundle: z.strictObject({ designation, ductCount: count, diameter, note: longText }),
  Microduct: z.strictObject({
    bundleId: id,
    bundleDesignation: designation,
    recordedColor: ColorCode.optional(),
    number: count,
    identifier: designation,
    diameter,
    note: longText,
  }),
  SpliceAssignment: z.strictObject({
    sourceTubeId: id,
    targetTubeId: id,
    muffeId: id,
    popId: id,
    evsId: id,
    cassetteId: id,
    positionId: id,
    cableDesignation: designation,
    tubeNumber: count,
    targetCableDesignation: designation,
    targetTubeNumber: count,
    evsNumber: count,
    cassetteNumber: z.int().min(1).max(3).optional(),
    positionCode: PositionCode.optional(),
    allocationKind: z.enum(['SPLICE', 'RESERVE']).optional(),
    ...owner,
    sourceTubeRange: designation,
    targetTubeRange: designation,
    note: longText,
  }),
} as const satisfies Record<(typeof IMPORT_ENTRY_KINDS)[number], z.ZodObject>;

export const ImportEntryInput = z.strictObject({
  objectType: z.enum(IMPORT_ENTRY_KINDS),
  /** The fields that `IMPORT_ENTRY_FIELDS` lists for the object type. */
  fields: z.record(z.string(), z.unknown()),
  proposedAction: z.enum(PROPOSED_ACTIONS).default('CREATE'),
  existingObjectId: uuid.nullable().default(null),
  regionIds: z.array(uuid).max(50).default([]),
});
export type ImportEntryInput = z.infer<typeof ImportEntryInput>;

export const ImportEntryUpdateInput = ImportEntryInput.pick({ fields: true }).extend({
  version: Version,
  proposedAction: z.enum(PROPOSED_ACTIONS),
  existingObjectId: uuid.nullable(),
});
export type ImportEntryUpdateInput = z.infer<typeof ImportEntryUpdateInput>;

export const RECOGNITION_CATEGORIES = ['EXACT', 'REVIEW', 'CONFLICT', 'UNRECOGNIZED'] as const;
export type RecognitionCategory = (typeof RECOGNITION_CATEGORIES)[number];

/** How certain an analysis is about an entry that it has found. */
const RecognitionMeta = z.object({
  category: anyCode<RecognitionCategory>().catch('REVIEW'),
  reasons: listOrEmpty(stringOrEmpty),
  /** Keys that other entries share with this one, so that they may describe the same object. */
  duplicateKeys: listOrEmpty(z.unknown()),
  /** Earlier values that the entry's current values differ from. */
  priorDifference: looseNullish(z.object({ previousFields: FieldValues.catch({}) })),
});

/** An object that a document proposes for the project. */
export const ImportEntry = z.object({
  id: z.string(),
  revisionId: stringOrEmpty,
  objectType: anyCode<ImportEntryKind>().catch('Kvz'),
  fields: FieldValues.catch({}),
  status: anyCode<ImportEntryState>().catch('NEW'),
  proposedAction: anyCode<ProposedAction>().catch('CREATE'),
  /** The existing object that the entry refers to. */
  existingOrigin: looseNullish(z.object({ objectId: z.string() })),
  regions: listOrEmpty(SourceRegion),
  version: numberOrZero,
  recognitionMeta: looseNullish(RecognitionMeta),
});
export type ImportEntry = z.infer<typeof ImportEntry>;
export const ImportEntryPage = shownPageOf(ImportEntry);

/** A document has only one draft, which contains all its entries. */
export const ImportDraftAnswer = z.object({ revision: looseNullable(z.object({ id: z.string() })) });

export const EntryComparison = z.object({
  /** The current entry. The comparison itself increments the entry's version. */
  entry: ImportEntry,
  comparison: z.object({
    /** Must be sent with the confirmation of the entry. */
    token: z.string(),
    manualReviewRequired: flagOrFalse,
    manualDeviation: flagOrFalse,
    /** Existing objects that may be the same as the proposed one. */
    candidates: listOrEmpty(
      z.object({
        id: z.string(),
        label: stringOrEmpty,
        manualCorrection: flagOrFalse,
        correction: looseNullish(z.object({ reason: stringOrEmpty })),
        sourceDocuments: listOrEmpty(
          z.object({
            id: stringOrEmpty,
            pageNumber: shownPage,
            document: partOrEmpty({
              id: stringOrEmpty,
              title: stringOrEmpty,
              documentVersion: stringOrEmpty,
            }),
          }),
        ),
        differences: listOrEmpty(z.object({ field: stringOrEmpty, current: anything, proposed: anything })),
      }),
    ),
  }),
});
export type EntryComparison = z.infer<typeof EntryComparison>;

export const EntryReviewInput = z.discriminatedUnion('status', [
  z.strictObject({ version: Version, status: z.literal('CONFIRMED'), reason, comparisonToken: z.string() }),
  z.strictObject({ version: Version, status: z.literal('REJECTED'), reason }),
]);
export type EntryReviewInput = z.infer<typeof EntryReviewInput>;
