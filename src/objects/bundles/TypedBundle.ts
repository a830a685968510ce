import { z } from 'zod';
import { BundleInput, type ExtraMarkingInput } from '../../core/contracts/bundles.ts';
import { ColorCode } from '../../core/contracts/enumerations.ts';
import { listExtraMarkings } from '../../editing/cables/listExtraMarkings.ts';

export const emptyMarking: ExtraMarkingInput = { color: 'RED', identifier: '' };

/** Validates the form for a new bundle, and converts it to the body of the request. */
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
      extraMarkings: listExtraMarkings(bundle.ductCount, markings, emptyMarking).map(
        ({ color, identifier }) => ({ color, identifier }),
      ),
    }),
  )
  .pipe(BundleInput);
