import { z } from 'zod';
import { uuid } from './fields.ts';
import { lazySchema } from './lazySchema.ts';

// Apart from the closures' other records, which the application's start would have to read with it.
/** Where the fibres of one house leave a house distribution. */
export const HouseDrop = lazySchema(() =>
  z.object({
    id: uuid,
    sourceCable: z.string(),
    sourceTube: z.int().positive(),
    fibers: z.int().positive(),
    targetLabel: z.string(),
    note: z.string().nullable(),
  }),
);
export type HouseDrop = z.infer<typeof HouseDrop>;
