import { z } from 'zod';

/** What the service tells of what it has created; the rest may be missing. */
export const Created = z.object({ id: z.string() });
