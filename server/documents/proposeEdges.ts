import type { AnalysisRecord, EntryRecord, RegionRecord } from '../records/documents.ts';
import { stableId } from '../views/stableId.ts';
import { isSameName } from './isSameObject.ts';
import { type ReadObject, readRun } from './readObjects.ts';

interface Finding {
  readonly read: ReadObject;
  readonly region: RegionRecord;
  readonly entry: EntryRecord;
}

/** The run of every cable, from object to object, and the cables that meet at a closure. */
export function proposeEdges(findings: readonly Finding[]): AnalysisRecord['edges'] {
  const cables = findings
    .filter(({ read }) => read.objectType === 'CableConnection')
    .map((cable) => ({ ...cable, ends: readRun(cable.read.fields).map((name) => findEnd(name, findings)) }));
  const propose = (
    { region, read }: Finding,
    edge: Pick<
      AnalysisRecord['edges'][number],
      'relationType' | 'sourceEntryId' | 'targetEntryId' | 'reason'
    >,
  ): AnalysisRecord['edges'][number] => ({
    ...edge,
    // The same in every run, by which a later one finds what was reviewed.
    id: stableId(edge.relationType, region.id, edge.targetEntryId ?? ''),
    version: 0,
    status: 'NEW',
    data: { regionId: region.id, pageNumber: read.pageNumber, rectangle: read.line.rectangle },
  });

  const runs = cables.map((cable) => {
    const [source = null, target = null] = cable.ends.map((end) => end?.id ?? null);
    const ends = { sourceEntryId: source, targetEntryId: target };
    return propose(cable, { relationType: 'GRAPHIC_CANDIDATE', ...ends, reason: 'EXPLICIT_LINE_ENDPOINTS' });
  });
  const junctions = cables.flatMap((coming) =>
    cables
      .filter(({ entry, ends: [start] }) => {
        return entry !== coming.entry && start?.objectType === 'Muffe' && start === coming.ends[1];
      })
      .map((going) =>
        propose(coming, {
          ...{ relationType: 'GRAPHIC_JUNCTION', reason: 'SHARED_ENDPOINT' },
          ...{ sourceEntryId: coming.entry.id, targetEntryId: going.entry.id },
        }),
      ),
  );
  return [...runs, ...junctions];
}

function findEnd(name: string, findings: readonly Finding[]): EntryRecord | undefined {
  return findings.find(
    ({ read: { objectType, fields } }) =>
      ['Muffe', 'Pop', 'Kvz'].includes(objectType) && isSameName(fields.designation ?? fields.number, name),
  )?.entry;
}
