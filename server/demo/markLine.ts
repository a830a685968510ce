/*
 * Looks up a line by its exact text and stores a region with the line's rectangle, so that demo
 * data can point at text in a document.
 */
import type { Rectangle } from '../../src/core/contracts/pageGeometry.ts';
import type { Change } from '../Change.ts';
import { found } from '../Refusal.ts';
import type { DocumentRecord, RegionRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';

export interface LinePlace {
  readonly pageNumber: number;
  readonly rectangle: Rectangle;
}

export function findLine({ pages }: DocumentRecord, text: string): LinePlace {
  // The first page with a matching line wins; a hit on the first page has index 0 and gives
  // pageNumber 1. Without a match the index is -1, so found receives undefined.
  const page = pages.findIndex((lines) => lines.some((line) => line.text === text));
  return {
    pageNumber: page + 1,
    rectangle: found(pages[page]?.find((line) => line.text === text)).rectangle,
  };
}

/** Adds a region around a line. */
export function markLine(
  project: ProjectRecord,
  document: DocumentRecord,
  text: string,
  { newId }: Change,
): RegionRecord {
  const { pageNumber, rectangle } = findLine(document, text);
  const region: RegionRecord = {
    ...{ id: newId(), documentId: document.id, pageNumber, ...rectangle },
    ...{ selectionType: 'OBJECT', note: 'EXPLICIT_TEXT', origin: null, entryId: null, version: 0 },
  };
  project.regions.set(region.id, region);
  return region;
}
