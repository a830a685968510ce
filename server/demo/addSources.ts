/*
 * Lays out a document that lists the site's cabinets, adds it as two versions, and marks places in
 * it as the origin of a cabinet, a cable and two tubes. The regions are written straight into the
 * site, so the cabinets and cables they refer to must be there before.
 */
import type { EntityKind } from '../../src/core/contracts/enumerations.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import { addPlanDocument } from './addPlanDocument.ts';
import type { Demo } from './Demo.ts';

/** Adds a document in two versions. KVz 1 has more sources in it than fit on a page of the list. */
export function addSources(demo: Demo): void {
  const { site, by, office } = demo;
  const title = 'Faserkonzept Auenviertel';
  const cabinets = [...site.kvz.values()];
  // Puts five cabinets on a page. With twelve cabinets, the third page takes the last two, and
  // later pages have just the title and the sheet number, because a slice past the end is empty.
  const pages = Array.from({ length: 12 }, (_, index) => ({
    width: 595,
    height: 842,
    lines: [
      { text: title, x: 50, y: 60, size: 18 },
      { text: `Blatt ${index + 1}`, x: 50, y: 90 },
      ...cabinets.slice(index * 5, index * 5 + 5).map(({ number, address }, row) => ({
        text: `${number}, ${address}`,
        x: 50,
        y: 130 + row * 20,
      })),
    ],
  }));
  const former = addPlanDocument(demo, site, { title, documentVersion: 'v1', pages: pages.slice(0, 1) });
  const current = addPlanDocument(demo, site, { title, documentVersion: 'v2', pages, previous: former });
  const kvz = findDemoRecord(site.kvz, 'number', 'KVz 1');
  const cable = findDemoRecord(site.cables, 'cableDesignation', 'VK 1 Lindenallee');
  const { newId } = by(office, 58);

  function addRegion(
    objectType: EntityKind,
    objectId: string,
    pageNumber: number,
    note: string | null = null,
  ) {
    // The former version has a single page, so a region on any other page has to belong to the
    // current one.
    const { id: documentId } = objectType === 'Kvz' && pageNumber === 1 ? former : current;
    const id = newId();
    const place = { x: 0.08, y: 0.13, width: 0.4, height: 0.03 };
    const origin = { objectType, objectId };
    const rest = { selectionType: 'OBJECT', note, origin, entryId: null, version: 0 } as const;
    site.regions.set(id, { id, documentId, pageNumber, ...place, ...rest });
  }

  // Makes seven sources for the cabinet: six in the current version and, through the final 1, one
  // in the former.
  for (const pageNumber of [2, 3, 4, 7, 11, 12, 1]) addRegion('Kvz', kvz.id, pageNumber);
  addRegion('CableConnection', cable.id, 4, 'Faserzahl aus der Legende');
  for (const name of ['VK 1 Lindenallee', 'Altkabel 7']) {
    // Takes the first tube of the cable.
    const [tubeId] = findDemoRecord(site.cables, 'cableDesignation', name).tubeIds;
    addRegion('CableTube', found(tubeId), 4);
  }
}
