/*
 * Reads the continuities in a recognition run's topology as data for items without an entry. Each
 * one names two segments by key, whose cable designations are then looked up among the import's
 * items and the project.
 */
import type { AnalysisRecord, ApplicationItemRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import { namedIn } from './findNamed.ts';
import type { ReadItem } from './makeItem.ts';
import { dropEmpty } from './readEntries.ts';

/** Lists cables that continue into one another without a splice, which only a run's topology contains. */
export function readContinuities(
  project: ProjectRecord,
  { topology }: AnalysisRecord,
  items: readonly ApplicationItemRecord[],
): ReadItem[] {
  const find = namedIn(project, items);
  const cableOf = (segmentKey: unknown) => {
    const segment = topology.find(({ key }) => key === segmentKey);
    return find(['CableConnection'], segment?.fields.cableDesignation);
  };
  return topology
    .filter(({ type, status }) => type === 'CABLE_CONTINUITY' && status !== 'REJECTED')
    .map(({ fields, decision, sources }) => {
      // A decision overrides what was recognised, field by field.
      const { sourceSegmentKey, targetSegmentKey } = { ...fields, ...decision?.fields };
      const cables = { sourceCableKey: cableOf(sourceSegmentKey), targetCableKey: cableOf(targetSegmentKey) };
      // A cable that isn't found is left out, while the continuity itself remains.
      return { objectType: 'CableContinuity', fields: dropEmpty(cables), sources };
    });
}
