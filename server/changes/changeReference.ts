/*
 * Adds and updates reference data for a document. Both functions check the page, and the analysis
 * if one is given, before they store anything.
 */
import type { ReferenceInput, ReferenceList } from '../../src/core/contracts/referenceData.ts';
import type { Change } from '../Change.ts';
import { found, nextVersion, Refusal } from '../Refusal.ts';
import type { DocumentRecord, ReferenceDataRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';

/** Adds reference data: values that somebody has verified on a page by eye. */
export function addReference(
  project: ProjectRecord,
  document: DocumentRecord,
  change: Change,
  list: ReferenceList,
  input: ReferenceInput,
): ReferenceDataRecord {
  checkPlace(project, document, input);
  // The version is taken out of the input, because the values are spread last and would otherwise
  // replace the starting version 0.
  const { version: _, ...values } = input;
  const record = {
    ...{ id: change.newId(), list, documentId: document.id, authorId: change.userId },
    ...{ updatedAt: change.at, version: 0, ...values },
  };
  project.referenceData.set(record.id, record);
  return record;
}

export function updateReference(
  project: ProjectRecord,
  document: DocumentRecord,
  record: ReferenceDataRecord,
  change: Change,
  input: ReferenceInput,
): ReferenceDataRecord {
  // An update without a version becomes -1, which can't match a version that counts up from 0.
  const version = nextVersion(record.version, input.version ?? -1);
  checkPlace(project, document, input);
  // Builds a new record instead of changing the old one, so callers have to go on with the
  // returned record. The author becomes the person who made this update.
  const updated = { ...record, ...input, version, updatedAt: change.at, authorId: change.userId };
  project.referenceData.set(record.id, updated);
  return updated;
}

function checkPlace(project: ProjectRecord, document: DocumentRecord, input: ReferenceInput): void {
  // Pages count from 1: with 3 pages, page 3 is accepted and page 4 refused.
  if (input.region.pageNumber > document.pages.length) throw new Refusal(400, 'PDF_REGION_INVALID');
  if ('jobId' in input && found(project.analyses.get(input.jobId)).documentId !== document.id) {
    throw new Refusal(404, 'NOT_FOUND');
  }
}
