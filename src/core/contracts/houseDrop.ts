import { z } from 'zod';
import { uuid } from './fields.ts';
import { lazySchema } from './lazySchema.ts';

// Separate from the other contracts of closures, which the application would otherwise load at startup.
/** Documents which fibres lead from a house distribution to one house. */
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
