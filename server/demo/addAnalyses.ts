import type { FieldValues } from '../../src/core/contracts/editing.ts';
import { ImportEntryInput } from '../../src/core/contracts/importEntries.ts';
import type { TopologyItem } from '../../src/core/contracts/recognition.ts';
import type { Change } from '../Change.ts';
import { completeAnalysis, startAnalysis } from '../changes/changeAnalysis.ts';
import { reviewEntry, startComparison, updateEntry } from '../changes/changeEntry.ts';
import { createEntry } from '../changes/createEntry.ts';
import { decideTopology } from '../changes/decideTopology.ts';
import { publishAnalysis } from '../changes/publishAnalysis.ts';
import { describeConnection } from '../documents/deriveTopology.ts';
import { editObject } from '../editing/editObject.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { nameOf } from '../importing/nameOf.ts';
import { found } from '../Refusal.ts';
import type { AnalysisRecord, DocumentRecord, EntryRecord, RegionRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Demo } from './Demo.ts';

/**
 * The plan of Birkenpark was read three times: what was found first has been reviewed, the second run failed, and the
 * last one waits for its review. It tells of splices and ducts, too, which only a larger recogniser finds.
 */
export function addAnalyses(demo: Demo): void {
  const { planning: project, by, office } = demo;
  const document = found([...project.documents.values()].find(({ isPrimary }) => isPrimary));
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 105');
  editObject(project, { kind: 'Kvz', objectId: kvz.id }, by(office, 29), {
    ...{ version: kvz.version, changes: { address: 'Birkenring 107' } },
    ...{ sourceCorrection: true, reason: 'Der Schrank steht am Nachbarhaus.' },
  });

  const run = (daysAgo: number) =>
    startAnalysis(demo, project, document, by(office, daysAgo), { version: document.version, ocr: true });
  const first = run(28);
  publishAnalysis(project, first, by(office, 27.9));
  reviewFirst(demo, project, first);
  run(26).errorCode = 'RECOGNITION_TIMEOUT';
  const last = run(25);
  publishAnalysis(project, last, by(office, 24.9));
  addSplicesAndDucts(project, document, last, by(office, 24.9));
  last.warnings = [
    { pageNumber: 2, code: 'TEXT_TRUNCATED' },
    { pageNumber: 3, code: 'OCR_UNVERIFIED' },
    'DIFFERENT_SOURCE_NO_AUTO_MATCH',
  ];
  addRegions(project, document, kvz.id, by(office, 24));
}

function reviewFirst({ by, office }: Demo, project: ProjectRecord, run: AnalysisRecord): void {
  const entries = run.entryIds.map((id) => found(project.importEntries.get(id)));
  const named = (name: string) => found(entries.find(({ fields }) => nameOf(fields) === name));
  for (const name of ['PoP Nord', 'S40', 'M9']) {
    const entry = named(name);
    const comparisonToken = startComparison(entry, by(office, 27), entry.version);
    const decision = { version: entry.version, status: 'CONFIRMED', reason: 'Am Plan geprüft.' } as const;
    reviewEntry(project, entry, by(office, 27), { ...decision, comparisonToken });
  }
  const cable = named('VK 10');
  updateEntry(project, cable, by(office, 27), {
    ...{ version: cable.version, fields: { ...cable.fields, rezizCount: 96 } },
    ...{ proposedAction: 'CREATE', existingObjectId: null },
  });
  const end = found(
    run.topology.find(
      ({ type, fields }) => type === 'CABLE_TERMINATION' && fields.ownerDesignation === 'KVz 305',
    ),
  );
  decideTopology(project, run, end, by(office, 27), {
    ...{ version: end.version, action: 'CONFIRM', fields: { ownerKey: 'KVz 105' } },
    comment: 'Den KVz 305 gibt es nicht; das Kabel endet im KVz 105.',
  });
  completeAnalysis(project, run, by(office, 26.5), run.version);
}

const atMuffe = { ownerType: 'MUFFE', ownerDesignation: 'M9', schachtNumber: 'S40' };
const fromTrunk = { cableDesignation: 'HK 9' };

/** By the line that tells it. */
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
      'HK 9 Bd 1 auf EVS 70, Kassette 1 A',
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

function splice(tubeNumber: number, targetCableDesignation: string, targetTubeNumber: number) {
  const target = { targetCableDesignation, targetTubeNumber, allocationKind: 'SPLICE' };
  const line = `HK 9 Bd ${tubeNumber} auf ${targetCableDesignation} Bd ${targetTubeNumber}`;
  return [line, 'SpliceAssignment', { ...atMuffe, ...fromTrunk, tubeNumber, ...target }] as const;
}

function addSplicesAndDucts(
  project: ProjectRecord,
  document: DocumentRecord,
  run: AnalysisRecord,
  change: Change,
): void {
  const entries = additions.map(([text, objectType, fields]) => {
    const entry = createEntry(project, document, change, ImportEntryInput.parse({ objectType, fields }));
    const region = markLine(project, document, text, change);
    region.entryId = entry.id;
    region.selectionType = objectType === 'SpliceAssignment' ? 'SPLICE_TABLE' : 'OBJECT';
    const isReserve = fields.allocationKind === 'RESERVE';
    Object.assign(entry, {
      ...{ regionIds: [region.id], analysisId: run.id, foundFields: fields },
      recognition: {
        category: isReserve ? 'REVIEW' : 'EXACT',
        reasons: [isReserve ? 'EXPLICIT_RESERVE_SAME_END' : 'EXPLICIT_TEXT'],
        duplicateKeys: [],
      },
    });
    run.entryIds.push(entry.id);
    const place = { entryId: entry.id, regionId: region.id, source: placeOf(region), rawText: text };
    for (const [fieldCode, normalized] of Object.entries(fields)) {
      run.evidence.push({ id: change.newId(), ...place, fieldCode, normalized, method: 'MIXED' });
    }
    return { entry, region, text };
  });
  const idOf = (name: unknown) =>
    run.entryIds.find((id) => nameOf(found(project.importEntries.get(id)).fields) === name) ?? null;
  for (const { entry, region, text } of entries) {
    const { allocationKind, ownerType, bundleDesignation, ...fields } = entry.fields;
    const propose = (relationType: string, reason: string, ends: readonly unknown[]) => {
      const [sourceEntryId = null, targetEntryId = null] = ends.map(idOf);
      const data = { regionId: region.id, ...placeOf(region) };
      const edge = { id: entry.id, version: 0, status: 'NEW', relationType, reason, data } as const;
      run.edges.push({ ...edge, sourceEntryId, targetEntryId });
    };
    if (bundleDesignation) {
      propose('DUCT_IN_BUNDLE', 'EXPLICIT_BUNDLE_NOTATION', [bundleDesignation]);
      found(run.edges.at(-1)).targetEntryId = entry.id;
    }
    if (ownerType !== 'MUFFE') continue;
    const isReserve = allocationKind === 'RESERVE';
    const { cableDesignation, targetCableDesignation, tubeNumber, targetTubeNumber } = fields;
    propose(
      isReserve ? 'RESERVE' : 'SPLICE',
      isReserve ? 'EXPLICIT_RESERVE_SAME_END' : 'EXPLICIT_ORDERED_RANGE_MAPPING',
      [cableDesignation, targetCableDesignation],
    );
    // It is decided in the topology, under the same id.
    run.topology.push({
      ...tellConnection(isReserve ? 'SPLICE_RESERVE' : 'SPLICE_ASSIGNMENT', region, text, {
        ...{ ...atMuffe, ownerKey: muffeKey },
        ...{ cableDesignation, sourceSegmentKey: `Kabel ${cableDesignation}`, sourceTube: tubeNumber },
        cableEndKey: `Kabel ${cableDesignation}, M9`,
        ...(!isReserve && {
          ...{ targetCableDesignation, targetSegmentKey: `Kabel ${targetCableDesignation}` },
          ...{ targetEndKey: `Kabel ${targetCableDesignation}, M9`, targetTube: targetTubeNumber },
        }),
      }),
      id: entry.id,
      reason: isReserve ? 'RESERVE_SEGMENT_REQUIRES_UPSTREAM_CONTINUITY_REVIEW' : 'EXPLICIT_TEXT',
    });
  }
  addReferences(run, found(entries[4]).region, change);
}

const muffeKey = 'Muffe M9, Schacht S40';

/** What the place of an EVS says of the trunk, and the trunk's way on. */
function addReferences(run: AnalysisRecord, region: RegionRecord, { newId }: Change): void {
  const text = 'HK 9 Bd 1 auf EVS 70, Kassette 1 A';
  const trunk = { ...fromTrunk, sourceSegmentKey: 'Kabel HK 9' };
  const atPop = {
    ...{ ...trunk, ownerType: 'POP', ownerDesignation: 'PoP Nord', ownerKey: 'PoP Nord' },
    ...{ cableEndKey: 'Kabel HK 9, PoP Nord', evsNumber: 70 },
  };
  const next = { targetCableDesignation: 'HK 10', targetSegmentKey: 'Kabel HK 10' };
  run.topology.push(
    {
      ...tellConnection('EVS_CABLE_REFERENCE', region, text, atPop),
      ...{ id: newId(), reason: 'EVS_LABEL_AND_LABELED_TRACE_REQUIRE_END_REVIEW' },
    },
    {
      ...tellConnection('EVS_TUBE_REFERENCE', region, text, { ...atPop, sourceTube: 1, cassetteNumber: 1 }),
      ...{ id: newId(), reason: 'EXPLICIT_CASSETTE_REFERENCE_ONLY' },
    },
    {
      ...tellConnection('CABLE_CONTINUITY', region, text, { ...trunk, ...next }),
      ...{ id: newId(), reason: 'SOURCE_SEGMENT_CONFLICT' },
    },
  );
}

function tellConnection(type: string, region: RegionRecord, rawText: string, fields: FieldValues) {
  const source = { rawText, reason: 'EXPLICIT_TEXT', ...placeOf(region) };
  const category: TopologyItem['category'] = type === 'SPLICE_ASSIGNMENT' ? 'EXACT' : 'REVIEW';
  return { ...describeConnection(type, rawText, fields), version: 0, category, sources: [source] };
}

function addRegions(project: ProjectRecord, document: DocumentRecord, kvzId: string, change: Change): void {
  const note = markLine(project, document, 'Legende', change);
  Object.assign(note, { selectionType: 'NOTE', note: 'POSSIBLE_DUPLICATE' });
  const isOfKvz = ({ entryId }: RegionRecord) =>
    project.importEntries.get(entryId ?? '')?.fields.number === 'KVz 105';
  const linked = found([...project.regions.values()].find(isOfKvz));
  linked.origin = { objectType: 'Kvz', objectId: kvzId };
}

/** A region around a line of the document. */
function markLine(
  project: ProjectRecord,
  { id: documentId, pages }: DocumentRecord,
  text: string,
  { newId }: Change,
): RegionRecord {
  const page = pages.findIndex((lines) => lines.some((line) => line.text === text));
  const { rectangle } = found(pages[page]?.find((line) => line.text === text));
  const region: RegionRecord = {
    ...{ id: newId(), documentId, pageNumber: page + 1, ...rectangle },
    ...{ selectionType: 'OBJECT', note: 'EXPLICIT_TEXT', origin: null, entryId: null, version: 0 },
  };
  project.regions.set(region.id, region);
  return region;
}

function placeOf({ pageNumber, x, y, width, height }: RegionRecord) {
  return { pageNumber, rectangle: { x, y, width, height } };
}
