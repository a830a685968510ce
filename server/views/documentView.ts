/*
 * Builds the client's shape of a document and of a region marked in it. The document's counts
 * aren't stored with it but are derived on each call from the import entries and regions of the
 * project that carry its id.
 */
import type { ProjectDocument } from '../../src/core/contracts/documents.ts';
import type { SourceRegion } from '../../src/core/contracts/sourceRegions.ts';
import type { DocumentRecord, RegionRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { userRef } from './people.ts';

export function documentView(
  store: Store,
  project: ProjectRecord,
  document: DocumentRecord,
): ProjectDocument {
  // Entries and regions both refer to their document by documentId, so one predicate serves both.
  const isOfIt = ({ documentId }: { readonly documentId: string }) => documentId === document.id;
  const entries = [...project.importEntries.values()].filter(isOfIt);
  // A region without an origin contributes an empty array, which flatMap drops.
  const linked = [...project.regions.values()].filter(isOfIt).flatMap(({ origin }) => origin?.objectId ?? []);
  const { id, title, documentVersion, description, originalName, status, isCurrent, isPrimary } = document;
  const { version, byteSize, sha256, createdAt, withdrawnAt } = document;
  // A document that is neither current nor withdrawn is shown as REPLACED, whatever status it has
  // stored. Linked objects are counted once each: three regions with the origins K1, K1 and K2
  // give 2.
  return {
    ...{ id, title, documentVersion, description, originalName, isCurrent, isPrimary },
    status: isCurrent || withdrawnAt !== null ? status : 'REPLACED',
    ...{ version, byteSize, sha256, createdAt },
    pageCount: document.pages.length,
    uploadedBy: userRef(store, document.uploadedById),
    linkedObjects: new Set(linked).size,
    entryCount: entries.length,
    conflictCount: entries.filter((entry) => entry.status === 'CONFLICT').length,
  };
}

/**
 * The record's entryId becomes a nested object with an id, or null for a region without an entry.
 */
export function regionView(region: RegionRecord): SourceRegion {
  const { id, pageNumber, x, y, width, height, selectionType, note, origin, entryId, version } = region;
  const entry = entryId === null ? null : { id: entryId };
  return { id, pageNumber, x, y, width, height, selectionType, note, origin, entry, version };
}
