import { z } from 'zod';
import { Microduct } from './bundles.ts';
import { CableOrigin, CableSide, ColorCode, EndpointType, TubeAllocation } from './enumerations.ts';
import { hasChange, metreMarker, note, trimmedText, uuid, Version } from './fields.ts';

export const CableEnd = z.object({
  id: uuid,
  connectionId: uuid,
  side: CableSide,
  version: Version,
  /** The metre printed on the sheath at this end. */
  marker: z.number().nullable(),
  /** What is wrong with the printed metres, as reported. */
  markerIssue: z.string().nullable(),
  physicalLabelInstalled: z.boolean(),
  microductId: uuid.nullable(),
  microduct: Microduct.nullable(),
  bundle: z.object({ id: uuid, designation: z.string() }).nullable(),
  endpoint: z.object({ id: uuid, type: EndpointType, label: z.string(), address: z.string() }),
});
export type CableEnd = z.infer<typeof CableEnd>;

/** A physical cable between two points of the network. */
export const CableConnection = z.object({
  id: uuid,
  projectId: uuid,
  version: Version,
  lineIdentifier: z.string(),
  legacyLabel: z.boolean(),
  /** The number of fibres; none while the construction is not set. */
  rezizCount: z.number().nullable(),
  fibersPerTube: z.number().nullable(),
  tubeCount: z.number().nullable(),
  origin: CableOrigin,
  cableDesignation: z.string().nullable(),
  cableNote: z.string().nullable(),
  /** Computed from the markers of both ends. */
  calculatedLength: z.number().nullable(),
  ends: z.array(CableEnd),
  hasCompletedWork: z.boolean(),
  cableColor: ColorCode.nullable().optional(),
  kvzPlanConfigured: z.boolean().optional(),
  /** The tubes in use at the cabinet's end, by their numbers. */
  kvzActiveGroups: z.array(z.int()).optional(),
  kvzPlanVersion: Version.optional(),
  kvzId: uuid.nullable().optional(),
  muffeAId: uuid.nullable().optional(),
  muffeBId: uuid.nullable().optional(),
  popId: uuid.nullable().default(null),
  popSide: CableSide.default('B'),
});
export type CableConnection = z.infer<typeof CableConnection>;

/** A cable with the drum it was laid from. */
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
  origin: CableOrigin,
  cableLabel: z.string().optional(),
  /** In the plan that was asked for. */
  allocation: TubeAllocation.optional(),
  reserveId: uuid.nullable().optional(),
});
export type CableTube = z.infer<typeof CableTube>;

export const CableConstructionInput = z
  .strictObject({
    rezizCount: z.int().min(1).max(65_536),
    fibersPerTube: z.int().min(1).max(1024),
    origin: CableOrigin.default('UNKNOWN'),
    cableColor: ColorCode.nullable().optional(),
    cableDesignation: trimmedText(0, 200).nullable().default(null),
    cableNote: note.default(null),
    version: Version,
  })
  .refine(({ rezizCount, fibersPerTube }) => {
    const tubeCount = rezizCount / fibersPerTube;
    return Number.isInteger(tubeCount) && tubeCount <= 2048;
  }, 'Invalid tube construction');
export type CableConstructionInput = z.infer<typeof CableConstructionInput>;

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
