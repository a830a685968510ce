/*
 * Builds the client's shape of an import entry, with its source regions resolved from ids to full
 * views through regionView.
 */
import type { ImportEntry } from '../../src/core/contracts/importEntries.ts';
import { found } from '../Refusal.ts';
import type { EntryRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import { regionView } from './documentView.ts';

/**
 * The entry must belong to a document that has a draftId, and its region ids must exist in the
 * project, since these lookups go through found. Only existingObjectId may be null.
 */
export function entryView(project: ProjectRecord, entry: EntryRecord): ImportEntry {
  const { id, documentId, objectType, fields, status, proposedAction, existingObjectId, version } = entry;
  return {
    ...{ id, objectType, fields, status, proposedAction, version },
    revisionId: found(project.documents.get(documentId)?.draftId),
    existingOrigin: existingObjectId === null ? null : { objectId: existingObjectId },
    regions: entry.regionIds.map((regionId) => regionView(found(project.regions.get(regionId)))),
    recognitionMeta: entry.recognition,
  };
}
