import { z } from 'zod';
import { anyCode, listOrEmpty, partOrEmpty, stringOrEmpty } from './answerFields.ts';
import { Microduct } from './bundles.ts';
import type { Explanation } from './Explanation.ts';
import { CableOrigin, CableSide, ColorCode, EndpointType, type TubeAllocation } from './enumerations.ts';
import { hasChange, lineText, metreMarker, note, trimmedText, uuid, Version } from './fields.ts';

/** Splice plans only work with tubes of twelve fibres. Each fills one position of an EVS. */
export const FIBERS_PER_TUBE = 12;

export const CableEnd = z.object({
  id: uuid,
  connectionId: uuid,
  side: CableSide,
  version: Version,
  /** The metre value printed on the sheath at this end. */
  marker: z.number().nullable(),
  /** The user's description of what is wrong with the printed metre values. */
  markerIssue: z.string().nullable(),
  physicalLabelInstalled: z.boolean(),
  microductId: uuid.nullable(),
  microduct: Microduct.nullable(),
  bundle: z.object({ id: uuid, designation: z.string() }).nullable(),
  endpoint: z.object({ id: uuid, type: anyCode<EndpointType>(), label: z.string(), address: z.string() }),
});
export type CableEnd = z.infer<typeof CableEnd>;

/** A physical cable between two points of the network. */
export const CableConnection = z.object({
  id: uuid,
  projectId: uuid,
  version: Version,
  lineIdentifier: z.string(),
  legacyLabel: z.boolean(),
  /** The number of fibres. Null until the cable's construction has been recorded. */
  rezizCount: z.number().nullable(),
  fibersPerTube: z.number().nullable(),
  tubeCount: z.number().nullable(),
  origin: anyCode<CableOrigin>(),
  cableDesignation: z.string().nullable(),
  cableNote: z.string().nullable(),
  /** Computed from the markers at both ends. */
  calculatedLength: z.number().nullable(),
  ends: z.array(CableEnd),
  hasCompletedWork: z.boolean(),
  cableColor: anyCode<ColorCode>().nullable().optional(),
  kvzPlanConfigured: z.boolean().optional(),
  /** Numbers of the tubes that are in use at the cabinet. */
  kvzActiveGroups: z.array(z.int()).optional(),
  kvzPlanVersion: Version.optional(),
  kvzId: uuid.nullable().optional(),
  muffeAId: uuid.nullable().optional(),
  muffeBId: uuid.nullable().optional(),
  popId: uuid.nullable().default(null),
  popSide: CableSide.default('B'),
});
export type CableConnection = z.infer<typeof CableConnection>;

const listedEnd = partOrEmpty({ label: stringOrEmpty });
/** The ends show which cables run between the same two points. */
const ends = listOrEmpty(CableEnd.pick({ side: true, endpoint: true }));

/** A cable in the list of a whole project. */
export const ListedCable = CableConnection.pick({
  id: true,
  cableDesignation: true,
  lineIdentifier: true,
  rezizCount: true,
  calculatedLength: true,
}).extend({ ends, endA: listedEnd, endB: listedEnd, updatedAt: z.string().nullish() });
export type ListedCable = z.infer<typeof ListedCable>;

/** A cable with the drum that it was laid from. */
export const CableConnectionWithDrum = CableConnection.extend({
  cableDrumId: uuid.nullable().optional(),
  cableDrum: z.object({ id: uuid, drumNumber: z.string(), rezizCount: z.int() }).nullable().optional(),
});
export type CableConnectionWithDrum = z.infer<typeof CableConnectionWithDrum>;

export const CableTube = z.object({
  id: uuid,
  connectionId: uuid,
  number: z.number(),
  rezizCount: z.number(),
  designation: z.string().nullable(),
  origin: anyCode<CableOrigin>(),
  cableLabel: z.string().optional(),
  /** How the requested splice plan uses the tube. */
  allocation: anyCode<TubeAllocation>().optional(),
  reserveId: uuid.nullable().optional(),
});
export type CableTube = z.infer<typeof CableTube>;

/** How each approved plan that includes the cable uses its tubes. The lists contain tube numbers. */
export const CableAllocations = z.object({
  plans: z.array(
    z.object({
      planId: uuid,
      ownerLabel: z.string(),
      ownerType: anyCode<EndpointType>(),
      revision: z.number(),
      assigned: z.array(z.number()),
      reserved: z.array(z.number()),
      unallocated: z.array(z.number()),
    }),
  ),
});
export type CableAllocations = z.infer<typeof CableAllocations>;

/** Fields that describe a cable itself, shared by all forms for cables. */
export const construction = {
  rezizCount: z.int().min(1).max(65_536),
  fibersPerTube: z.int().min(1).max(1024),
  origin: CableOrigin.default('UNKNOWN'),
  cableColor: ColorCode.nullable().optional(),
  cableDesignation: lineText(0, 200).nullable().default(null),
  cableNote: note.default(null),
};

export function hasWholeTubes({ rezizCount, fibersPerTube }: { rezizCount: number; fibersPerTube: number }) {
  const tubeCount = rezizCount / fibersPerTube;
  return Number.isInteger(tubeCount) && tubeCount <= 2048;
}

/** Like `hasWholeTubes`, for cables whose construction may be unknown. */
export function hasWholeOrNoTubes(counts: { rezizCount: number | null; fibersPerTube: number | null }) {
  const { rezizCount, fibersPerTube } = counts;
  return rezizCount === null || fibersPerTube === null
    ? rezizCount === fibersPerTube
    : hasWholeTubes({ rezizCount, fibersPerTube });
}

export const wholeTubes = {
  message: 'Invalid tube construction',
  path: ['rezizCount'],
  params: {
    text: 'errors.FIBRES_WITHOUT_TUBE',
    fields: ['rezizCount', 'fibersPerTube'],
  } satisfies Explanation,
};

export const CableConstructionInput = z
  .strictObject({ ...construction, version: Version })
  .refine(hasWholeTubes, wholeTubes);
export type CableConstructionInput = z.infer<typeof CableConstructionInput>;

/** Corrects a cable's construction. Recorded fibre counts can be changed, but not cleared. */
export const CableCorrectionInput = z
  .strictObject({
    ...z.object(construction).omit({ cableColor: true }).shape,
    rezizCount: construction.rezizCount.nullable(),
    fibersPerTube: construction.fibersPerTube.nullable(),
    origin: CableOrigin,
    /** The cabinet at which the cable ends. Null if it doesn't end at a cabinet. */
    kvzId: uuid.nullable(),
    version: Version,
  })
  .refine(hasWholeOrNoTubes, wholeTubes);
export type CableCorrectionInput = z.infer<typeof CableCorrectionInput>;

export const CableNamesInput = z.strictObject({
  cableDesignation: construction.cableDesignation,
  cableNote: construction.cableNote,
  version: Version,
});
export type CableNamesInput = z.infer<typeof CableNamesInput>;

/** Unique within the project, so that a repeated request doesn't create a second cable. */
export const lineIdentifier = lineText(1, 100);
const ductId = uuid.nullable().default(null);

/** A new cable from a closure to a cabinet or to another closure. */
export const MuffeCableInput = z
  .strictObject({
    ...construction,
    lineIdentifier: lineIdentifier.optional(),
    sourceMuffeId: uuid,
    targetType: EndpointType.extract(['KVZ', 'MUFFE']),
    targetId: uuid,
    sourceDuctId: ductId,
    targetDuctId: ductId,
  })
  .refine(hasWholeTubes, wholeTubes);
export type MuffeCableInput = z.infer<typeof MuffeCableInput>;

/** A new cable between a POP and a closure or a cabinet. */
export const PopCableInput = z
  .strictObject({
    ...construction,
    lineIdentifier: lineIdentifier.optional(),
    muffeId: uuid.optional(),
    kvzId: uuid.optional(),
    muffeDuctId: ductId,
    popDuctId: ductId,
  })
  .refine(hasWholeTubes, wholeTubes)
  .refine(
    ({ muffeId, kvzId }) => (muffeId === undefined) !== (kvzId === undefined),
    'Choose a single target',
  );
export type PopCableInput = z.infer<typeof PopCableInput>;

/** Connects a cable to its POP, if the cable was recorded without one. */
export const PopTransferInput = z.strictObject({
  popId: uuid,
  side: CableSide,
  reason: trimmedText(1, 4000),
  confirmed: z.literal(true),
  acknowledgeCompletedWork: z.boolean(),
  version: Version,
});
export type PopTransferInput = z.infer<typeof PopTransferInput>;

export const CableDrumInput = z.strictObject({ cableDrumId: uuid.nullable() });
export type CableDrumInput = z.infer<typeof CableDrumInput>;

/** `version` is the version of the cable, since tubes have none. */
export const TubeNameInput = z.strictObject({
  designation: lineText(0, 100).nullable(),
  version: Version,
});
export type TubeNameInput = z.infer<typeof TubeNameInput>;

export const CableEndInput = z
  .strictObject({
    version: Version,
    marker: metreMarker.nullable().optional(),
    markerIssue: note.optional(),
    physicalLabelInstalled: z.boolean().optional(),
    microductId: uuid.nullable().optional(),
    cableDrumId: uuid.nullable().optional(),
  })
  .refine(hasChange, 'No changes');
export type CableEndInput = z.infer<typeof CableEndInput>;
