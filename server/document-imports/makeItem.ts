/*
 * Turns what was read from a document into the items of an import. `itemMaker` binds the project
 * and the change once, and the function it returns then builds one item per call, with an entry or
 * without. Every item starts unconfirmed and unselected and gets its id from the change.
 */
import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type { Change } from '../Change.ts';
import type { ApplicationItemRecord, EntryRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';

/**
 * An entry with the status CONFLICT bypasses this table, and without an entry CREATE is looked up.
 */
const actions = { CREATE: 'CREATE', LINK: 'LINK_EXISTING', CHANGE: 'UPDATE_DRAFT', KEEP: 'SKIP' } as const;

/** Data from a document, with references in place of names. */
export type ReadItem = Pick<ApplicationItemRecord, 'objectType' | 'fields'> &
  Partial<Pick<ApplicationItemRecord, 'sources'>>;

/** Creates an item. The entry is null if the data comes from the topology of a recognition run. */
export type MakeItem = (entry: EntryRecord | null, read: ReadItem) => ApplicationItemRecord;

export function itemMaker({ regions }: ProjectRecord, change: Change): MakeItem {
  return (entry, { objectType, fields, sources }) => {
    // Ids without a region are skipped. The places only serve when the caller passes no sources.
    const places = entry?.regionIds.flatMap((id) => regions.get(id) ?? []) ?? [];
    const wasReviewed: FieldValues = entry?.status === 'CONFIRMED' ? { preservedReview: true } : {};
    return {
      id: change.newId(),
      entryId: entry?.id ?? null,
      objectType,
      original: { ...(entry?.fields ?? fields), ...wasReviewed },
      recognitionCategory: entry?.recognition?.category ?? 'REVIEW',
      sources:
        sources ??
        places.map(({ pageNumber, x, y, width, height }) => {
          return { pageNumber, rectangle: { x, y, width, height } };
        }),
      fields,
      action: entry?.status === 'CONFLICT' ? 'CONFLICT' : actions[entry?.proposedAction ?? 'CREATE'],
      targetId: entry?.existingObjectId ?? null,
      targetType: null,
      confirmed: false,
      selected: false,
      objectId: null,
    };
  };
}
