import { z } from 'zod';
import { listOf, uuid } from './fields.ts';

/** One entry in the history of an object. */
export const HistoryEntry = z.object({
  id: z.string(),
  /** A code whose text is in the translations. */
  action: z.string(),
  createdAt: z.string(),
  actor: z.object({ name: z.string() }),
  changes: z.unknown().optional(),
});
export type HistoryEntry = z.infer<typeof HistoryEntry>;

export const HistoryPage = listOf(HistoryEntry);
export type HistoryPage = z.infer<typeof HistoryPage>;

/**
 * An object in a list or log. For a part without a page of its own, such as a cable end, this is the record that
 * shows the part.
 */
export const ObjectReference = z.preprocess(
  readEitherName,
  z.object({
    kind: z.string(),
    id: uuid,
    label: z.string(),
    popId: uuid.nullish(),
    muffeId: uuid.nullish(),
    bundleId: uuid.nullish(),
  }),
);
export type ObjectReference = z.infer<typeof ObjectReference>;

interface EitherName {
  readonly kind?: unknown;
  readonly entityType?: unknown;
  readonly id?: unknown;
  readonly entityId?: unknown;
}

/** Some lists send `entityType` and `entityId` instead of `kind` and `id`. */
function readEitherName(reference: EitherName | null | undefined) {
  const { kind, entityType, id, entityId } = reference ?? {};
  return { ...reference, kind: kind ?? entityType, id: id ?? entityId };
}

export const ACTIVITY_CATEGORIES = ['TECHNICAL', 'EXECUTION', 'SOURCE'] as const;
export type ActivityCategory = (typeof ACTIVITY_CATEGORIES)[number];

/** One change in the activity log of a project. */
export const ActivityEntry = HistoryEntry.extend({
  actor: z.object({ id: uuid, name: z.string() }),
  object: ObjectReference,
  source: z
    .object({
      documentId: uuid.nullish(),
      page: z.number().nullish(),
      reference: z.string().nullish(),
    })
    .nullish(),
});
export type ActivityEntry = z.infer<typeof ActivityEntry>;
export const ActivityPage = listOf(ActivityEntry);
