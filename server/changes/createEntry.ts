/*
 * Adds a manually composed entry to a document's import draft, stores it in the project and logs
 * it at the document. The entry holds no analysis data, so the fields for that start as null.
 */
import { IMPORT_ENTRY_FIELDS, type ImportEntryInput } from '../../src/core/contracts/importEntries.ts';
import type { Change } from '../Change.ts';
import type { DocumentRecord, EntryRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import { logAtDocument } from './changeDocument.ts';

/** Adds an entry to a document's import draft. Starts the draft if there is none. */
export function createEntry(
  project: ProjectRecord,
  document: DocumentRecord,
  change: Change,
  { objectType, fields, proposedAction, existingObjectId, regionIds }: ImportEntryInput,
): EntryRecord {
  // Keeps an id that is already set, so that later entries join the same draft.
  document.draftId ??= change.newId();
  // The fields are parsed with the schema for the entry's object type, before the entry is stored.
  const entry: EntryRecord = {
    id: change.newId(),
    documentId: document.id,
    createdAt: change.at,
    objectType,
    fields: IMPORT_ENTRY_FIELDS[objectType].parse(fields),
    ...{ proposedAction, existingObjectId, regionIds },
    status: 'NEW',
    version: 0,
    analysisId: null,
    foundFields: null,
    recognition: null,
    comparisonToken: null,
  };
  project.importEntries.set(entry.id, entry);
  const part = { kind: 'ImportEntry', id: entry.id } as const;
  // The log receives the fields as they were sent, while the entry holds the parsed ones.
  logAtDocument(project, change, 'IMPORT_ENTRY_CREATED', document, { part, changes: fields });
  return entry;
}
