import { z } from 'zod';
import { listOf, text, uuid, Version } from './fields.ts';
import { toOneLine } from './toOneLine.ts';
import { toPlainLine } from './toPlainText.ts';

/** What a project holds before it goes to the trash. */
export const TrashPreview = z.object({
  name: z.string(),
  version: Version,
  objects: z.number(),
  tasks: z.number(),
  photos: z.number(),
});
export type TrashPreview = z.infer<typeof TrashPreview>;

/** What one device still holds for a project in the trash. */
export const OfflineNotice = z.object({
  user: z.object({ id: uuid.optional(), name: z.string() }),
  pendingCount: z.number(),
  photoCount: z.number(),
  reportedAt: z.string(),
});
export type OfflineNotice = z.infer<typeof OfflineNotice>;

export const TrashedProject = z.object({
  id: uuid,
  name: z.string(),
  version: Version,
  deletedAt: z.string(),
  deletedBy: z.object({ id: uuid.optional(), name: z.string() }).nullish(),
  /** Whole days in which it can still be restored. */
  daysLeft: z.number(),
  canRestore: z.boolean(),
  offlineNotices: z.array(OfflineNotice),
});
export type TrashedProject = z.infer<typeof TrashedProject>;

export const TrashPage = listOf(TrashedProject);
export type TrashPage = z.infer<typeof TrashPage>;

/** Of the move to the trash and of the way back. */
export const TrashCommandInput = z.strictObject({
  requestId: uuid,
  version: Version,
  /** Exactly the project's name. */
  confirmName: text(1, 200),
});
export type TrashCommandInput = z.infer<typeof TrashCommandInput>;

/**
 * Whether a project's name was typed to the letter. A copied name may hold what no keyboard writes and nobody sees:
 * invisible marks, other blanks, breaks, split accents, a blank at its end.
 */
export function isNameTyped(typed: string, name: string): boolean {
  const wanted = asTyped(name);
  return [wanted, wanted.trim()].includes(asTyped(typed));
}

function asTyped(text: string): string {
  return toOneLine(text)
    .split(/\p{Zs}/u)
    .map(toPlainLine)
    .join(' ');
}
