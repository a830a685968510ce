import { z } from 'zod';
import { listOf, text, uuid, Version } from './fields.ts';
import { toOneLine } from './toOneLine.ts';
import { toPlainLine } from './toPlainText.ts';

/** The contents of a project, shown before it is moved to the trash. */
export const TrashPreview = z.object({
  name: z.string(),
  version: Version,
  objects: z.number(),
  tasks: z.number(),
  photos: z.number(),
});
export type TrashPreview = z.infer<typeof TrashPreview>;

/** Undelivered work that one device still holds for a project in the trash. */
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
  /** Number of full days in which the project can still be restored. */
  daysLeft: z.number(),
  canRestore: z.boolean(),
  offlineNotices: z.array(OfflineNotice),
});
export type TrashedProject = z.infer<typeof TrashedProject>;

export const TrashPage = listOf(TrashedProject);
export type TrashPage = z.infer<typeof TrashPage>;

/** Body for moving a project to the trash, and for restoring it. */
export const TrashCommandInput = z.strictObject({
  requestId: uuid,
  version: Version,
  /** The project's exact name. */
  confirmName: text(1, 200),
});
export type TrashCommandInput = z.infer<typeof TrashCommandInput>;

/**
 * Whether the user has typed a project's name exactly. A copied name can contain characters that users can't see or
 * type, so invisible characters, line breaks, and different kinds of spaces and accents are ignored.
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
