import { groupBy } from '../../src/core/display/groupBy.ts';
import type { AnalysisRecord, EntryRecord, RegionRecord } from '../records/documents.ts';
import { stableId } from '../views/stableId.ts';
import { plainName } from './isSameObject.ts';
import { type ReadObject, readRun } from './readObjects.ts';

interface Finding {
  readonly read: ReadObject;
  readonly region: RegionRecord;
  readonly entry: EntryRecord;
}

/**
 * Limits the pairs of cables at closures: each cable that ends at a closure is paired with each that begins there.
 */
const MOST_JUNCTIONS = 5000;

/** Proposes a connection for the two ends of each cable, and for each pair of cables that meet at a closure. */
export function proposeEdges(findings: readonly Finding[]): AnalysisRecord['edges'] {
  const entries = nameEntries(findings);
  const cables = findings
    .filter(({ read }) => read.objectType === 'CableConnection')
    .map((cable) => ({
      ...cable,
      ends: readRun(cable.read.fields).map((name) => entries.get(plainName(name))),
    }));
  const propose = (
    { region, read }: Finding,
    edge: Pick<
      AnalysisRecord['edges'][number],
      'relationType' | 'sourceEntryId' | 'targetEntryId' | 'reason'
    >,
  ): AnalysisRecord['edges'][number] => ({
    ...edge,
    // The id is the same in every run, so that later runs find the reviewer's decision.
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
  const byStart = groupBy(cables, ({ ends: [start] }) => start);
  let room = MOST_JUNCTIONS;
  const junctions = cables.flatMap((coming) => {
    const [, end] = coming.ends;
    const meeting = (end?.objectType === 'Muffe' && room > 0 && byStart.get(end)) || [];
    const going = meeting.filter(({ entry }) => entry !== coming.entry).slice(0, room);
    room -= going.length;
    return going.map(({ entry }) =>
      propose(coming, {
        ...{ relationType: 'GRAPHIC_JUNCTION', reason: 'SHARED_ENDPOINT' },
        ...{ sourceEntryId: coming.entry.id, targetEntryId: entry.id },
      }),
    );
  });
  return [...runs, ...junctions];
}

/**
 * Maps normalized names to the entries at which cables can end. If a name is used twice, the first entry counts.
 */
function nameEntries(findings: readonly Finding[]): ReadonlyMap<string, EntryRecord> {
  const entries = new Map<string, EntryRecord>();
  for (const { read, entry } of findings) {
    const name = plainName(read.fields.designation ?? read.fields.number);
    if (['Muffe', 'Pop', 'Kvz'].includes(read.objectType) && !entries.has(name)) entries.set(name, entry);
  }
  return entries;
}
