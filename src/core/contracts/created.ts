import { z } from 'zod';

/** All that is needed of the answer to a creation. */
export const Created = z.object({ id: z.string() });
