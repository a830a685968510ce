/*
 * Writes the result of recognising a page as plain records. A table of lines with their fields is
 * walked from top to bottom, and a row becomes an entry, a marked region, evidence for its fields
 * and, where the fields call for it, an edge and a topology item of the run. Lines are looked up
 * in the document by their text, so the table and the document's pages have to agree. Rows refer
 * to others by designation, which is resolved against the entries that the run holds by then.
 * References follow after the table, and the rejection of the final row comes last.
 */
import type { FieldValues } from '../../src/core/contracts/editing.ts';
import { ImportEntryInput } from '../../src/core/contracts/importEntries.ts';
import type { FieldEvidence, TopologyItem } from '../../src/core/contracts/recognition.ts';
import type { Change } from '../Change.ts';
import { reviewEntry } from '../changes/changeEntry.ts';
import { createEntry } from '../changes/createEntry.ts';
import { nameOf } from '../document-imports/nameOf.ts';
import { describeConnection } from '../documents/deriveTopology.ts';
import { found } from '../Refusal.ts';
import type { AnalysisRecord, DocumentRecord, EntryRecord, RegionRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import { findLine, type LinePlace, markLine } from './markLine.ts';

/** Adds the contents of the plan's last page to a run: splices at M9 and PoP Nord, and a bundle with two ducts. */
export function addReadSplices(
  project: ProjectRecord,
  document: DocumentRecord,
  run: AnalysisRecord,
  change: Change,
): void {
  // Searches the entries that the run holds at the time of the call, so a row can refer to earlier
  // rows but not to later ones. That is why MRV 20 stands before its two ducts in the table. The
  // first match wins, and without one the end of the edge is null.
  const idOf = (name: unknown) =>
    run.entryIds.find((id) => nameOf(found(project.importEntries.get(id)).fields) === name) ?? null;
  const entries = additions.map(([text, objectType, fields]) => {
    const place = findLine(document, text);
    const region = markLine(project, document, text, change);
    const entry = createEntry(project, document, change, ImportEntryInput.parse({ objectType, fields }));
    region.entryId = entry.id;
    // This has to come before the edges, since it puts the entry into the run, where idOf finds it
    // for the rows that follow.
    addFound(run, entry, region, { source: place, rawText: text }, change);
    const { allocationKind, ownerType, bundleDesignation, cableDesignation, targetCableDesignation } = fields;
    const data = { regionId: region.id, ...place };
    // The edge can take over the id of the entry because a row yields at most one edge: no row has
    // both a bundle and a Muffe as its owner. The bundle itself and the splice at the POP yield
    // none.
    const edge = { id: entry.id, version: 0, status: 'NEW', data } as const;
    if (bundleDesignation) {
      const ends = { sourceEntryId: idOf(bundleDesignation), targetEntryId: entry.id };
      run.edges.push({
        ...edge,
        relationType: 'DUCT_IN_BUNDLE',
        ...ends,
        reason: 'EXPLICIT_BUNDLE_NOTATION',
      });
    }
    // The splice at PoP Nord is passed over here. Its line gets into the topology through
    // addReferences.
    if (ownerType === 'MUFFE') {
      const ends = { sourceEntryId: idOf(cableDesignation), targetEntryId: idOf(targetCableDesignation) };
      const isReserve = allocationKind === 'RESERVE';
      const reason = isReserve ? 'EXPLICIT_RESERVE_SAME_END' : 'EXPLICIT_ORDERED_RANGE_MAPPING';
      run.edges.push({ ...edge, relationType: isReserve ? 'RESERVE' : 'SPLICE', ...ends, reason });
      // Splices are reviewed in the topology, where they have the same id.
      run.topology.push({ ...tellSplice(fields, place, text), id: entry.id });
    }
    return entry;
  });
  addReferences(run, document, change);
  // Goes by position: the last row is the duct that was read as green. A row appended to the table
  // would be rejected in its place, with a reason that speaks of tube 2.
  const wrong = found(entries.at(-1));
  const decision = { version: wrong.version, status: 'REJECTED', reason: 'Rohr 2 ist gelb.' } as const;
  reviewEntry(project, wrong, change, decision);
}

/**
 * These constants have to stand above the table, which is built when the module loads and reads
 * them, also by way of splice. The keys in tellSplice spell out M9 and S40 once more and have to
 * change along with this.
 */
const atMuffe = { ownerType: 'MUFFE', ownerDesignation: 'M9', schachtNumber: 'S40' };
/**
 * Shared by the table and two of the references, so that all three point to the same line of the
 * document.
 */
const evsLine = 'HK 9 Bd 1 auf EVS 70, Kassette 1 A';
const fromTrunk = { cableDesignation: 'HK 9' };

/** The entries, each with the line that it was read from. */
const additions: readonly (readonly [line: string, kind: EntryRecord['objectType'], fields: FieldValues])[] =
  [
    splice(1, 'VK 9', 1),
    splice(2, 'VK 9', 2),
    splice(3, 'VK 10', 1),
    [
      'HK 9 Bd 4 Reserve',
      'SpliceAssignment',
      { ...atMuffe, ...fromTrunk, tubeNumber: 4, allocationKind: 'RESERVE' },
    ],
    [
      evsLine,
      'SpliceAssignment',
      {
        ...{ ownerType: 'POP', ownerDesignation: 'PoP Nord', ...fromTrunk, tubeNumber: 1 },
        ...{ evsNumber: 70, cassetteNumber: 1, positionCode: 'A', allocationKind: 'SPLICE' },
      },
    ],
    ['Verband MRV 20, 12 × 10 mm', 'MicroductBundle', { designation: 'MRV 20', ductCount: 12, diameter: 10 }],
    ['MRV 20 Rohr 1 rot', 'Microduct', { bundleDesignation: 'MRV 20', number: 1, recordedColor: 'RED' }],
    ['MRV 20 Rohr 2 grün', 'Microduct', { bundleDesignation: 'MRV 20', number: 2, recordedColor: 'GREEN' }],
  ];

/**
 * Builds the line and its fields from the same numbers, so that they can't drift apart. For
 * example, splice(3, 'VK 10', 1) gives 'HK 9 Bd 3 auf VK 10 Bd 1'.
 */
function splice(tubeNumber: number, targetCableDesignation: string, targetTubeNumber: number) {
  const target = { targetCableDesignation, targetTubeNumber, allocationKind: 'SPLICE' };
  const line = `HK 9 Bd ${tubeNumber} auf ${targetCableDesignation} Bd ${targetTubeNumber}`;
  return [line, 'SpliceAssignment', { ...atMuffe, ...fromTrunk, tubeNumber, ...target }] as const;
}

/**
 * Ties the entry, its region and the run to one another by changing the records that are passed
 * in. Each field of the entry gets its own piece of evidence, and all of these share the region,
 * place and text of the one line.
 */
function addFound(
  run: AnalysisRecord,
  entry: EntryRecord,
  region: RegionRecord,
  told: Pick<FieldEvidence, 'source' | 'rawText'>,
  { newId }: Change,
): void {
  const { objectType, fields } = entry;
  const isReserve = fields.allocationKind === 'RESERVE';
  region.selectionType = objectType === 'SpliceAssignment' ? 'SPLICE_TABLE' : 'OBJECT';
  entry.regionIds = [region.id];
  entry.analysisId = run.id;
  // Both names now hold the same object. A later edit has to replace the fields as a whole, since
  // writing into them would change what was found as well.
  entry.foundFields = fields;
  entry.recognition = {
    category: isReserve ? 'REVIEW' : 'EXACT',
    reasons: [isReserve ? 'EXPLICIT_RESERVE_SAME_END' : 'EXPLICIT_TEXT'],
    duplicateKeys: [],
  };
  run.entryIds.push(entry.id);
  const shared = { entryId: entry.id, regionId: region.id, ...told };
  for (const [fieldCode, normalized] of Object.entries(fields)) {
    run.evidence.push({ id: newId(), ...shared, fieldCode, normalized, method: 'MIXED' });
  }
}

/**
 * Describes the splice by keys made of designations, such as 'Kabel HK 9, M9' for the cable end.
 * The caller adds the id.
 */
function tellSplice(fields: FieldValues, place: LinePlace, text: string) {
  const { cableDesignation, targetCableDesignation, tubeNumber, targetTubeNumber } = fields;
  const [source, target] = [`Kabel ${cableDesignation}`, `Kabel ${targetCableDesignation}`];
  const from = {
    ...{ ...atMuffe, ownerKey: 'Muffe M9, Schacht S40', cableDesignation },
    ...{ sourceSegmentKey: source, cableEndKey: `${source}, M9`, sourceTube: tubeNumber },
  };
  // A reserve names no target cable. Returning here keeps the target text, which was built from
  // the missing name, out of the item.
  if (!targetCableDesignation) {
    const reason = 'RESERVE_SEGMENT_REQUIRES_UPSTREAM_CONTINUITY_REVIEW';
    return tellConnection('SPLICE_RESERVE', place, text, from, reason);
  }
  const to = { targetSegmentKey: target, targetEndKey: `${target}, M9`, targetTube: targetTubeNumber };
  return tellConnection('SPLICE_ASSIGNMENT', place, text, { ...from, targetCableDesignation, ...to });
}

/** Adds what the EVS line says about the trunk cable, and that the trunk continues as another cable. */
function addReferences({ topology }: AnalysisRecord, document: DocumentRecord, { newId }: Change): void {
  // These items have no entry whose id they could share, so they get new ones.
  const add = (type: string, line: string, fields: FieldValues, reason: string) =>
    topology.push({ ...tellConnection(type, findLine(document, line), line, fields, reason), id: newId() });
  const trunk = { ...fromTrunk, sourceSegmentKey: 'Kabel HK 9' };
  const atPop = {
    ...{ ...trunk, ownerType: 'POP', ownerDesignation: 'PoP Nord', ownerKey: 'PoP Nord' },
    ...{ cableEndKey: 'Kabel HK 9, PoP Nord', evsNumber: 70 },
  };
  // Goes one step further than the reference to the cable: it has the same keys, plus tube 1 and
  // cassette 1.
  const tube = { ...atPop, sourceTube: 1, cassetteNumber: 1 };
  const next = { ...trunk, targetCableDesignation: 'HK 10', targetSegmentKey: 'Kabel HK 10' };
  add('EVS_CABLE_REFERENCE', evsLine, atPop, 'EVS_LABEL_AND_LABELED_TRACE_REQUIRE_END_REVIEW');
  add('EVS_TUBE_REFERENCE', evsLine, tube, 'EXPLICIT_CASSETTE_REFERENCE_ONLY');
  add('CABLE_CONTINUITY', 'HK 9 weiter als HK 10', next, 'EXPLICIT_PAGE_CONTINUATION');
}

/**
 * The id is left out because a splice takes that of its entry and a reference a new one. The
 * default reason applies to plain splices, as the other callers pass their own.
 */
function tellConnection(
  type: string,
  place: LinePlace,
  rawText: string,
  fields: FieldValues,
  reason = 'EXPLICIT_TEXT',
): Omit<TopologyItem, 'id'> {
  const category = type === 'SPLICE_ASSIGNMENT' ? 'EXACT' : 'REVIEW';
  const sources = [{ rawText, reason: 'EXPLICIT_TEXT', ...place }];
  return { ...describeConnection(type, rawText, fields), version: 0, category, reason, sources };
}
