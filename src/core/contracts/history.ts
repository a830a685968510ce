import { z } from 'zod';
import { listOf } from './fields.ts';

/** One change of an object, as its history shows it. */
export const HistoryEntry = z.object({
  id: z.string(),
  /** A code, named in the catalogue. */
  action: z.string(),
  createdAt: z.string(),
  actor: z.object({ name: z.string() }),
  changes: z.unknown().optional(),
});
export type HistoryEntry = z.infer<typeof HistoryEntry>;

export const HistoryPage = listOf(HistoryEntry);
export type HistoryPage = z.infer<typeof HistoryPage>;
