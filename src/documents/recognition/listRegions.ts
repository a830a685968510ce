import type { ImportEntry } from '../../core/contracts/importEntries.ts';
import type { FieldEvidence, ProposedEdge } from '../../core/contracts/recognition.ts';
import { groupBy } from '../../core/display/groupBy.ts';
import type { PageRegion } from '../viewer/PageRegion.ts';

/** Returns all places in the document where the entries were found, without duplicates. */
export function listRegions(
  entries: readonly Pick<ImportEntry, 'regions'>[],
  evidence: readonly FieldEvidence[],
): PageRegion[] {
  const regions: PageRegion[] = [...entries.flatMap((entry) => entry.regions), ...evidence.map(locate)];
  return [...groupBy(regions, ({ id }) => id).values()].flatMap(([first]) => first ?? []);
}

export function locate({ regionId, source }: Pick<FieldEvidence, 'regionId' | 'source'>): PageRegion {
  return { id: regionId, pageNumber: source.pageNumber, ...source.rectangle };
}

export function locateEdge({ data }: Pick<ProposedEdge, 'data'>): PageRegion {
  return { id: data.regionId, pageNumber: data.pageNumber, ...data.rectangle };
}
