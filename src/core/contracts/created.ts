import { z } from 'zod';

/** Answer to a creation. Only the id of the new record is required. */
export const Created = z.object({ id: z.string() });
