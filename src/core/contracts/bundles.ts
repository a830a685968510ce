import { z } from 'zod';
import { anyCode } from './answerFields.ts';
import type { Explanation } from './Explanation.ts';
import { ColorCode, LocationType } from './enumerations.ts';
import { lineText, note, uuid, Version } from './fields.ts';

/** A bundle of microducts (Mikrorohrverband) and the places that it runs through. */
export const MicroductBundle = z.object({
  id: uuid,
  projectId: uuid,
  designation: z.string(),
  ductCount: z.number(),
  /** In millimetres. */
  diameter: z.number(),
  note: z.string().nullable(),
  version: Version,
  createdAt: z.string(),
  updatedAt: z.string(),
  locations: z.array(
    z.object({ id: uuid, type: anyCode<LocationType>(), objectId: uuid, label: z.string() }),
  ),
});
export type MicroductBundle = z.infer<typeof MicroductBundle>;

export const Microduct = z.object({
  id: uuid,
  bundleId: uuid,
  projectId: uuid,
  number: z.number(),
  color: anyCode<ColorCode>(),
  identifier: z.string().nullable(),
  diameter: z.number(),
  note: z.string().nullable(),
  version: Version,
});
export type Microduct = z.infer<typeof Microduct>;

export const BundleLocationInput = z.strictObject({ type: LocationType, id: uuid });
export type BundleLocationInput = z.infer<typeof BundleLocationInput>;

/** Adds a place that the bundle runs through. */
export const BundleExtensionInput = z.strictObject({ location: BundleLocationInput, version: Version });
export type BundleExtensionInput = z.infer<typeof BundleExtensionInput>;

/** The marking of a duct beyond the twelfth, since the colours repeat from there on. */
export const ExtraMarkingInput = z.strictObject({ color: ColorCode, identifier: lineText(1, 40) });
export type ExtraMarkingInput = z.infer<typeof ExtraMarkingInput>;

/** For ducts beyond the twelfth with a missing or duplicate marking. */
export const markingsExplanation: Explanation = { text: 'errors.EXPLICIT_DUCT_MARKINGS_REQUIRED' };

export const BundleInput = z
  .strictObject({
    designation: lineText(1, 200),
    ductCount: z.int().min(1).max(128),
    diameter: z.number().positive().max(1000),
    note: note.default(null),
    locations: z.array(BundleLocationInput).max(128).default([]),
    extraMarkings: z.array(ExtraMarkingInput).max(116).default([]),
  })
  .refine((bundle) => bundle.extraMarkings.length === Math.max(0, bundle.ductCount - 12), {
    message: 'Explicit markings required after duct 12',
    params: markingsExplanation,
  })
  .refine(
    ({ extraMarkings }) =>
      new Set(extraMarkings.map((marking) => marking.identifier)).size === extraMarkings.length,
    { message: 'Duplicate extra identifier', params: markingsExplanation },
  );
export type BundleInput = z.infer<typeof BundleInput>;

export const BundleUpdateInput = z.strictObject({ designation: lineText(1, 200), note, version: Version });
export type BundleUpdateInput = z.infer<typeof BundleUpdateInput>;

export const MicroductUpdateInput = z.strictObject({
  /** The colour found on the duct. Null if the duct has the standard colour. */
  recordedColor: ColorCode.nullable(),
  identifier: lineText(0, 40).nullable(),
  diameter: z.number().positive().max(1000),
  note,
  version: Version,
});
export type MicroductUpdateInput = z.infer<typeof MicroductUpdateInput>;

export const BundleCorrectionInput = z.strictObject({
  ductCount: z.int().min(1).max(128),
  diameter: z.number().positive().max(1000),
  /** Markings of the ducts that the correction adds beyond the twelfth. */
  extraMarkings: z.array(z.unknown()).max(116).default([]),
  version: Version,
});
export type BundleCorrectionInput = z.infer<typeof BundleCorrectionInput>;
