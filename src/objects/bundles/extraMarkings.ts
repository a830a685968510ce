import { z } from 'zod';
import { BundleInput, type ExtraMarkingInput } from '../../core/contracts/bundles.ts';
import { COLOR_CODES, ColorCode } from '../../core/contracts/enumerations.ts';

/** By the number of the duct. Whoever corrects a count may pass through a smaller one, and gets them back. */
export type TypedMarkings = Readonly<Record<number, ExtraMarkingInput>>;

export interface DuctMarking extends ExtraMarkingInput {
  readonly duct: number;
}

/** What tells the ducts apart whose colours repeat. */
export function listExtraMarkings(ductCount: number, typed: TypedMarkings): readonly DuctMarking[] {
  return Array.from({ length: Math.max(0, ductCount - COLOR_CODES.length) }, (_, index) => {
    const duct = COLOR_CODES.length + index + 1;
    return { color: 'RED', identifier: '', ...typed[duct], duct };
  });
}

/** Reads the form of a new bundle. */
export const TypedBundle = z
  .object({
    designation: z.string(),
    ductCount: z.number(),
    diameter: z.number(),
    note: z.string(),
    markings: z.record(z.string(), z.object({ color: ColorCode, identifier: z.string() })),
  })
  .transform(
    ({ markings, note, ...bundle }): z.input<typeof BundleInput> => ({
      ...bundle,
      note: note.trim() || null,
      extraMarkings: listExtraMarkings(bundle.ductCount, markings).map(({ color, identifier }) => ({
        color,
        identifier,
      })),
    }),
  )
  .pipe(BundleInput);
