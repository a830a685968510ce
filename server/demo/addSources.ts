import type { EntityKind } from '../../src/core/contracts/enumerations.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import type { Demo } from './Demo.ts';

/** A document in two versions. KVz 1 was taken from more places in it than fit on a page. */
export function addSources({ site, by, office }: Demo): void {
  const { newId } = by(office, 58);
  const current = { documentId: newId(), documentVersion: 'v2', isCurrent: true };
  const former = { documentId: newId(), documentVersion: 'v1', isCurrent: false };
  const kvz = findDemoRecord(site.kvz, 'number', 'KVz 1');
  const cable = findDemoRecord(site.cables, 'cableDesignation', 'VK 1 Lindenallee');

  function addRegion(kind: EntityKind, objectId: string, pageNumber: number, note: string | null = null) {
    const version = kind === 'Kvz' && pageNumber === 1 ? former : current;
    const region = { id: newId(), title: 'Faserkonzept Auenviertel', pageNumber, note, ...version };
    site.objectSources.push({ kind, objectId, region });
  }

  for (const pageNumber of [2, 3, 4, 7, 11, 12, 1]) addRegion('Kvz', kvz.id, pageNumber);
  addRegion('CableConnection', cable.id, 4, 'Faserzahl aus der Legende');
  for (const name of ['VK 1 Lindenallee', 'Altkabel 7']) {
    const [tubeId] = findDemoRecord(site.cables, 'cableDesignation', name).tubeIds;
    addRegion('CableTube', found(tubeId), 4);
  }
}
