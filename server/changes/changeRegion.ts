/*
 * Marks, changes and removes regions on the pages of a document. A region can name the network
 * object that it documents as its origin, and can belong to an entry of the import draft. That
 * second link is stored on both sides, in the region's entryId and the entry's regionIds, so
 * adding and removing a region has to keep both in step. Each change is logged at the document.
 */
import { ImportEntryInput } from '../../src/core/contracts/importEntries.ts';
import { PageRect, type Rectangle } from '../../src/core/contracts/pageGeometry.ts';
import type { SourceRegionInput, SourceRegionUpdateInput } from '../../src/core/contracts/sourceRegions.ts';
import type { Change } from '../Change.ts';
import { nextVersion, Refusal } from '../Refusal.ts';
import type { DocumentRecord, RegionRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import { findShownRecord } from '../views/objectReference.ts';
import { logAtDocument } from './changeDocument.ts';
import { createEntry } from './createEntry.ts';

/** Marks a region on a page. It may document an existing object, or come with a new entry of the import draft. */
export function addRegion(
  project: ProjectRecord,
  document: DocumentRecord,
  change: Change,
  { entryData, objectType, objectId, note, selectionType, pageNumber, ...rectangle }: SourceRegionInput,
): RegionRecord {
  // Page, rectangle and origin are checked while the record is built, so a refusal here leaves
  // nothing behind.
  const region: RegionRecord = {
    id: change.newId(),
    documentId: document.id,
    ...checkPlace(document, pageNumber, rectangle),
    ...{ selectionType, note: note || null, origin: readOrigin(project, { objectType, objectId }) },
    entryId: null,
    version: 0,
  };
  if (entryData !== undefined) {
    // The entry needs the id of the region, which is why the region gets its id first. Parsing
    // also checks the entry's data before the region is stored.
    const input = ImportEntryInput.parse({ ...entryData, regionIds: [region.id] });
    region.entryId = createEntry(project, document, change, input).id;
  }
  project.regions.set(region.id, region);
  logAtDocument(project, change, 'DOCUMENT_REGION_CREATED', document, placeOf(region));
  return region;
}

/** A region stays on its page, since the input contains no page number. */
export function updateRegion(
  project: ProjectRecord,
  document: DocumentRecord,
  region: RegionRecord,
  change: Change,
  { version, rectangle, note, selectionType, ...origin }: SourceRegionUpdateInput,
): void {
  const next = nextVersion(region.version, version);
  Object.assign(region, { ...rectangle, selectionType, note: note || null, version: next });
  // A missing objectType leaves the origin alone, while null removes it.
  if (origin.objectType !== undefined) region.origin = readOrigin(project, origin);
  logAtDocument(project, change, 'DOCUMENT_REGION_UPDATED', document, placeOf(region));
}

export function removeRegion(
  project: ProjectRecord,
  document: DocumentRecord,
  region: RegionRecord,
  change: Change,
  version: number,
): void {
  // Called only for its version check. The region is about to go, so the next version isn't
  // needed.
  nextVersion(region.version, version);
  project.regions.delete(region.id);
  for (const entry of project.importEntries.values()) {
    // Without this, entries would keep the id of a region that no longer exists. The entries
    // themselves stay, even if they have no region left.
    entry.regionIds = entry.regionIds.filter((id) => id !== region.id);
  }
  logAtDocument(project, change, 'DOCUMENT_REGION_REMOVED', document, placeOf(region));
}

/**
 * Tells the log which region and page are meant. It reads only the record, so it also works after
 * the region was deleted from the project.
 */
function placeOf({ id, pageNumber: page }: RegionRecord) {
  return { part: { kind: 'DocumentRegion', id }, page } as const;
}

function checkPlace({ pages }: DocumentRecord, pageNumber: number, rectangle: Rectangle) {
  if (pageNumber > pages.length || !PageRect.safeParse(rectangle).success) {
    throw new Refusal(400, 'PDF_REGION_INVALID');
  }
  return { pageNumber, ...rectangle };
}

function readOrigin(
  project: ProjectRecord,
  { objectType, objectId }: Pick<SourceRegionInput, 'objectType' | 'objectId'>,
): RegionRecord['origin'] {
  // An origin needs both type and id. If either is missing, the region has none.
  if (!objectType || !objectId) return null;
  // The object must be found in this project, or the region would point to nothing.
  if (!findShownRecord(project, { kind: objectType, objectId })) throw new Refusal(404, 'NOT_FOUND');
  return { objectType, objectId };
}
