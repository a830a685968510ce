import { z } from 'zod';
import {
  ColorCode,
  EndpointType,
  IMPORT_ENTRY_KINDS,
  PositionCode,
  PROPOSED_ACTIONS,
} from './enumerations.ts';
import { latitude, longitude, note, text, trimmedText, uuid, Version } from './fields.ts';

const designation = trimmedText(1, 200).optional();
const longText = trimmedText(0, 4000).optional();
const address = trimmedText(0, 500).optional();
const count = z.int().min(1).max(1_000_000).optional();
const diameter = z.number().positive().max(1000).optional();
const length = z.number().min(0).optional();
const id = uuid.optional();
const owner = {
  ownerType: EndpointType.extract(['MUFFE', 'POP']).optional(),
  ownerDesignation: designation,
  schachtNumber: designation,
};

/** What an import entry can say about the object it proposes. The entry editor shows the fields in this order. */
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

export const DocumentUploadInput = z
  .strictObject({
    title: trimmedText(1, 200),
    documentVersion: trimmedText(1, 100),
    description: note.optional(),
    originalName: text(1, 255).refine(isPdfName),
    /** The document that this one replaces, with the version it was seen in. */
    previousId: uuid.optional(),
    previousVersion: Version.optional(),
  })
  .refine((input) => (input.previousId === undefined) === (input.previousVersion === undefined));
export type DocumentUploadInput = z.infer<typeof DocumentUploadInput>;

/** A file name alone: no path, nothing that a file system or a header could take for more. */
function isPdfName(name: string): boolean {
  const hasControlCharacter = Array.from(name).some((character) => character < ' ');
  return !hasControlCharacter && /^[^\\/:]+\.pdf$/i.test(name);
}

export const ImportEntryInput = z.strictObject({
  objectType: z.enum(IMPORT_ENTRY_KINDS),
  /** By the `IMPORT_ENTRY_FIELDS` of the object type. */
  fields: z.record(z.string(), z.unknown()),
  proposedAction: z.enum(PROPOSED_ACTIONS).default('CREATE'),
  existingObjectId: uuid.nullable().default(null),
  regionIds: z.array(uuid).max(50).default([]),
});
export type ImportEntryInput = z.infer<typeof ImportEntryInput>;

export const SourceReferenceInput = z
  .strictObject({
    documentId: uuid.nullable().default(null),
    page: z.int().min(1).max(1_000_000).nullable().default(null),
    reference: trimmedText(0, 1000).nullable().default(null),
    revisionId: uuid.nullable().default(null),
  })
  .refine((source) => source.page === null || source.documentId !== null);
export type SourceReferenceInput = z.infer<typeof SourceReferenceInput>;

/** A paper that splices were read from: only its name and version, never its content. */
export const SourceDocument = z.object({ id: uuid, title: z.string(), documentVersion: z.string() });
export type SourceDocument = z.infer<typeof SourceDocument>;

export const SourceDocumentInput = z.strictObject({
  title: trimmedText(1, 200),
  documentVersion: trimmedText(1, 100),
});
export type SourceDocumentInput = z.infer<typeof SourceDocumentInput>;
